interface Shell {
  androidBridge?: unknown
  webkit?: { messageHandlers?: { bridge?: unknown } }
}

const shell = globalThis as Shell

/**
 * The phone's system when the app runs in its shell, else undefined (a browser). Told by the bridges
 * that the shell sets up before the page's own scripts: asking Capacitor would load it for everybody.
 */
export const native: 'android' | 'ios' | undefined = shell.androidBridge
  ? 'android'
  : shell.webkit?.messageHandlers?.bridge
    ? 'ios'
    : undefined
