/**
 * The app with pages that only tests have: each file below `pages/` is a page whose route is its path,
 * for example `try/list`. Tests open them with `app.openTry('try/list', { … })`.
 */
import '@/platform/older'
import '@/styles/base.css'
import { type Component, createApp } from 'vue'
import App from '@/App.vue'
import { launch } from '@/App/launch'
import { api } from '@/common/api/api'
import { session } from '@/common/api/session'
import { tip } from '@/common/utils/tip'
import { keepFile } from '@/platform/local-file'
import * as screen from '@/platform/screen'

interface TryPage {
  default: Component
}

const files = import.meta.glob<TryPage>('./pages/**/*.vue')
const code = Object.fromEntries(
  Object.entries(files).map(([file, load]) => [file.slice('./pages/'.length, -'.vue'.length), load]),
)
const look: screen.PageWindow = { title: '试', pullDown: true, reachBottom: 50 }
const unbuilt = 'try/unbuilt'
const pages = Object.fromEntries([...Object.keys(code), unbuilt].map(route => [route, look]))

createApp(App).mount('#app')
void launch({ pages, code })

/** For tests that move, call and say things themselves. */
const hands = { ...screen, api, session, tip, fileOf, topmost }
export type Hands = typeof hands
Object.assign(window, { hands })

/** The topmost page of a route, if it is on the stack. */
function topmost<T>(route: screen.Route): screen.Offered<T> | undefined {
  return screen.pages<T>().findLast(entry => entry.route === route)?.page
}

function fileOf(text: string, name: string): string {
  return keepFile(new File([text], name))
}
