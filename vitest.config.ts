import { defineConfig } from 'vitest/config'

export default defineConfig({
  // The limit is there to end a hang, also on a busy machine: speed is for the benchmarks to judge.
  test: {
    include: ['src/**/*.test.ts'],
    environment: 'node',
    // The tutorial reads its colours in it; other styles are empty files here.
    css: { include: /themes\.css/ },
    testTimeout: 120_000,
    hookTimeout: 120_000,
  },
})
