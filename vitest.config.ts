import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from './scripts/programs.mjs'

// The simulated units sign their own certificate, as real ones do.
const env = { NODE_TLS_REJECT_UNAUTHORIZED: '0', NODE_NO_WARNINGS: '1' }

export default defineConfig({
  test: {
    projects: [
      {
        extends: './vite.config.ts',
        test: {
          name: 'logic',
          include: ['{src,simulator,scripts}/**/*.test.ts'],
          // Some talk to a simulated unit hundreds of times, which takes seconds on a busy machine.
          testTimeout: 30_000,
          env,
        },
      },
      {
        extends: './vite.config.ts',
        optimizeDeps: { entries: ['src/**/*.test.tsx', 'testing/*.ts'] },
        test: {
          name: 'screens',
          include: ['src/**/*.test.tsx'],
          setupFiles: ['testing/browserSetup.ts'],
          testTimeout: 60_000,
          expect: { poll: { timeout: 10_000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            viewport: { width: 1280, height: 800 },
            instances: [{ browser: 'chromium' }],
            provider: playwright({
              launchOptions: { executablePath: findChromium(), args: TEST_CHROMIUM_ARGUMENTS },
              contextOptions: { viewport: { width: 1280, height: 800 } },
            }),
          },
        },
      },
      {
        extends: './vite.config.ts',
        test: {
          name: 'flows',
          include: ['flows/**/*.test.ts'],
          globalSetup: ['flows/support/buildPages.ts'],
          // A worker keeps its browser from one file to the next.
          isolate: false,
          env,
          // A busy CI machine can stall one of hundreds of browsers; such a flow is marked "retry x1".
          retry: process.env.CI ? 1 : 0,
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 10_000 } },
        },
      },
    ],
  },
})
