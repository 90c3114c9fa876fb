import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig, type Plugin } from 'vite'

const { version } = JSON.parse(readFileSync(new URL('package.json', import.meta.url), 'utf8')) as {
  version: string
}

/** Names the push service to Android phones, which have no push without it. */
const pushService = fileURLToPath(new URL('phone/google-services.json', import.meta.url))

/** The icon of the start screen is part of the page: as a picture of its own it would hold up the script. */
const startIcon: Plugin = {
  name: 'start-icon',
  transformIndexHtml: html =>
    html.replace('<!-- icon -->', readFileSync(new URL('src/icon.svg', import.meta.url), 'utf8')),
}

export default defineConfig({
  base: './',
  define: {
    __APP_VERSION__: JSON.stringify(version),
    __ANDROID_PUSH__: JSON.stringify(existsSync(pushService)),
    __VUE_OPTIONS_API__: 'false',
  },
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    vue(),
    startIcon,
    icons({ compiler: 'vue3', scale: 1 }),
    // Only Vant's widgets come by their tag, with their styles; our own are imported by name.
    components({ dirs: [], dts: false, resolvers: [VantResolver()] }),
  ],
  build: {
    // The oldest web views that the phones' projects accept.
    target: ['chrome92', 'safari16'],
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        // Each page's code comes when it is opened. What many pages share comes in few files: one by
        // one they were forty for the first page, and each has its way to go.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 3 },
            { name: 'widgets', test: /node_modules[\\/]@?vant/, priority: 2 },
            { name: 'shared', test: /[\\/]src[\\/]|~icons/, minShareCount: 4, priority: 1 },
          ],
        },
      },
    },
  },
})
