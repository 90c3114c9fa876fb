import './push-banner.css'

const stays = 5_000

let remove: () => void = () => undefined

/** A notification inside the window, as phones slide it in from above. The newest takes the place. */
export function showBanner({ title, content }: { title: string; content: string }, tapped: () => void): void {
  remove()
  const banner = document.createElement('button')
  banner.className = 'push-banner'
  banner.setAttribute('role', 'alert')
  banner.append(line('strong', title), line('span', content))
  document.body.append(banner)

  const timer = setTimeout(() => remove(), stays)
  remove = () => {
    clearTimeout(timer)
    banner.remove()
  }
  banner.onclick = () => {
    remove()
    tapped()
  }
}

function line(tag: 'strong' | 'span', text: string): HTMLElement {
  const element = document.createElement(tag)
  element.textContent = text
  return element
}
