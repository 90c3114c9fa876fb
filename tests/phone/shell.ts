import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'

/**
 * The phone's shell as far as it runs in a browser: its own bridge, over plugins whose native side a test
 * plays. Needed where the shell itself behaves unlike a browser.
 */

type Method = (options: never) => unknown
export type Plugins = Record<string, Record<string, Method>>

/** What a plugin refuses with. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: string,
    readonly data: Record<string, unknown> = {},
  ) {
    super(message)
  }
}

export interface Shell {
  /** Tells those who listen to the plugin. */
  tell(plugin: string, event: string, data: Record<string, unknown>): Promise<void>
}

const bridge = readFileSync(
  new URL(
    '../../node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js',
    import.meta.url,
  ),
  'utf8',
)

/** Starts what the page shows anew, as an app of the phone. */
export async function inShell(
  page: Page,
  plugins: Plugins,
  system: 'android' | 'ios' = 'android',
): Promise<Shell> {
  const headers = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: [
      ...Object.keys(methods).map(method => ({ name: method, rtype: 'promise' })),
      { name: 'addListener' },
      { name: 'removeListener' },
    ],
  }))
  await page.exposeFunction('askPlugin', async (plugin: string, method: string, options: never) => {
    try {
      return { success: true, data: (await plugins[plugin]?.[method]?.(options)) ?? {} }
    } catch (problem) {
      const { message, code, data } = problem as Refusal
      return { success: false, error: { message, code, data } }
    }
  })
  await page.addInitScript(beforeBridge, system)
  await page.addInitScript(bridge)
  await page.addInitScript(headers => {
    Object.assign((window as unknown as Native).Capacitor, { PluginHeaders: headers })
  }, headers)
  await page.reload()
  await page.waitForFunction(() => 'phone' in window)
  return {
    tell: (...told) => page.evaluate(told => (window as unknown as Native).tellListeners(...told), told),
  }
}

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: { eventName?: string; callbackId?: string }
}

interface Native {
  Capacitor: { fromNative?(result: object): void }
  askPlugin(plugin: string, method: string, options: object): Promise<object>
  tellListeners(plugin: string, event: string, data: object): void
}

/** Runs in the page: what the phone puts there before the shell's bridge, which is the same for both systems. */
function beforeBridge(system: 'android' | 'ios') {
  const native = window as unknown as Native
  const listeners = new Map<string, string>()
  const bridge = {
    async postMessage(message: Call | string) {
      const { callbackId, pluginId, methodName, options } =
        typeof message === 'string' ? (JSON.parse(message) as Call) : message
      if (methodName === 'addListener') return listeners.set(callbackId, `${pluginId} ${options.eventName}`)
      if (methodName === 'removeListener') return listeners.delete(options.callbackId!)
      answer(callbackId, await native.askPlugin(pluginId, methodName, options))
    },
  }
  const answer = (callbackId: string, result: object) =>
    native.Capacitor.fromNative!({ callbackId, ...result })
  Object.assign(window, {
    ...(system === 'android' ? { androidBridge: bridge } : { webkit: { messageHandlers: { bridge } } }),
    Capacitor: { Plugins: {} },
    CapacitorNativeConfig: { httpEnabled: true },
    WEBVIEW_SERVER_URL: location.origin,
    tellListeners(plugin: string, event: string, data: object) {
      for (const [callbackId, name] of listeners)
        if (name === `${plugin} ${event}`) answer(callbackId, { success: true, save: true, data })
    },
  })
}
