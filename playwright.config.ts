import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.js'

// School and phone share one calendar.
process.env.TZ = 'Asia/Shanghai'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.test.ts',
  outputDir: process.env.RESULTS ?? 'test-results/failures',
  fullyParallel: true,
  retries: 1,
  // Named at the end of the run, to be mended; but nobody's work waits for it.
  failOnFlakyTests: false,
  // A phone is a browser of several processes: with one a core they only wait for each other.
  workers: Number(process.env.WORKERS) || Math.ceil(availableParallelism() / 2),
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: [['list']],
  use: {
    viewport: { width: 375, height: 667 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    contextOptions: { reducedMotion: 'reduce' },
    screenshot: 'only-on-failure',
    // A trace costs as much as the test: only a failed one is done again with it.
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findChromium(),
      args: [
        '--disable-quic',
        '--no-first-run',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--use-fake-device-for-media-stream',
        // The shell can't ask anybody. Tests of a refusal leave this out.
        '--use-fake-ui-for-media-stream',
      ],
    },
  },
})
