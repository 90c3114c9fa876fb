import { fileURLToPath } from 'node:url'
import { defineConfig, mergeConfig } from 'vite'
import app from '../../vite.config'

export default mergeConfig(
  app,
  defineConfig({
    root: fileURLToPath(new URL('.', import.meta.url)),
    publicDir: false,
    // A test decides whether the phone has a push service.
    define: { __ANDROID_PUSH__: 'window.hasPushService' },
  }),
)
