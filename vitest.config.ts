import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    // Against what hangs; how long a test takes is a matter of the machine.
    testTimeout: 600_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 120_000 } },
    projects: [
      { extends: true, test: { name: 'rules', include: ['{src,desktop/src}/**/*.test.{ts,tsx}'] } },
      {
        extends: true,
        test: {
          name: 'backend',
          include: ['backend/**/*.test.ts'],
          globalSetup: 'backend/server/testing-setup.ts',
          // Some play by the clock, over real sockets, on whatever machine there is.
          retry: 1,
        },
      },
    ],
  },
})
