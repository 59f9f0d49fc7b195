import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  test: {
    projects: [
      { extends: true, test: { name: 'rules', include: ['{src,desktop/src}/**/*.test.{ts,tsx}'] } },
      {
        extends: true,
        test: {
          name: 'backend',
          include: ['backend/**/*.test.ts'],
          globalSetup: 'backend/server/testing-setup.ts',
          testTimeout: 60_000,
          hookTimeout: 60_000,
          // Some play by the clock, over real sockets, on whatever machine there is.
          retry: 1,
        },
      },
    ],
  },
})
