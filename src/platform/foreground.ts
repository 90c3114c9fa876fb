type Listener = () => void

const foreground = new Set<Listener>()
const background = new Set<Listener>()
const choosers = new Set<Promise<unknown>>()
let behindChooser = false

function tellAll(listeners: Set<Listener>) {
  for (const listener of [...listeners]) listener()
}

document.addEventListener('visibilitychange', () => {
  if (document.hidden) {
    behindChooser = choosers.size > 0
    if (!behindChooser) tellAll(background)
    return
  }
  // Old web views never report a cancelled chooser: each one covers a single return.
  choosers.clear()
  if (!behindChooser) tellAll(foreground)
  behindChooser = false
})

function listen(listeners: Set<Listener>, listener: Listener): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Calls the listener each time the app comes back to the foreground; returns what ends that. */
export const onForeground = (listener: Listener) => listen(foreground, listener)

/** Calls the listener each time the app goes to the background; returns what ends that. */
export const onBackground = (listener: Listener) => listen(background, listener)

/** Marks a choice in a screen of the system's (files, camera) that lies over the app, which is not left by it. */
export function systemChooser<T>(choice: Promise<T>): Promise<T> {
  const ended = () => choosers.delete(choice)
  choosers.add(choice)
  choice.then(ended, ended)
  return choice
}
