import { defineConfig, type Plugin } from 'vite'
import { VitePWA } from 'vite-plugin-pwa'

const POLICY = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self'",
  "style-src-attr 'unsafe-inline'", // the formula input positions its parts with style attributes
  "img-src 'self' data: blob:",
  "connect-src 'self' data: blob:", // a picture is read back from its own address to become a file
  "worker-src 'self' blob:", // programs in an exam: shell/exam/user-worker.ts
  "object-src 'none'",
  "base-uri 'none'",
].join('; ')

const contentSecurityPolicy: Plugin = {
  name: 'content-security-policy',
  apply: 'build',
  transformIndexHtml: () => [
    {
      tag: 'meta',
      attrs: { 'http-equiv': 'Content-Security-Policy', content: POLICY },
      injectTo: 'head-prepend',
    },
  ],
}

export default defineConfig({
  base: './',
  build: {
    // The oldest browsers that it is for (scripts/check-browsers.mjs): every iPhone since the 8 has this Safari.
    target: ['safari16.4', 'chrome125', 'edge125', 'firefox128'],
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 900,
    modulePreload: { polyfill: false },
    rolldownOptions: {
      output: {
        // Else each icon and table of tabs that two parts share is a file of its own, and the tutorial asks for fifty.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 1 },
            // Else whatever reads formulas, the algebra engine too, would start the page.
            { name: 'words', test: /engines.text.(?:word-at|brackets)/, priority: 2 },
            { name: 'icons', test: /lucide/, minShareCount: 2 },
            { name: 'tabs', test: /tab-names/ },
          ],
        },
      },
    },
  },
  worker: { format: 'es' },
  plugins: [
    contentSecurityPolicy,
    VitePWA({
      registerType: 'prompt',
      injectRegister: false,
      workbox: {
        // A version is installed once all of this has come, and until then the one before stays whole.
        globPatterns: ['**/*.{js,css,html,svg,woff2,wav}', 'python/*'],
        dontCacheBustURLsMatching: /^assets\/|^python\/(?!manifest)/, // their names change with what they hold
        // Else it comes in a second file, and where that fails to arrive the browser takes on a version that answers nothing.
        inlineWorkboxRuntime: true,
        clientsClaim: true, // the page that has fetched the copy works without a connection too
        maximumFileSizeToCacheInBytes: 5e6,
        runtimeCaching: [
          // The tutorial's voice, which the page fetches when the film is first opened.
          {
            urlPattern: /\/video_voz\//,
            handler: 'CacheFirst',
            options: { cacheName: 'tavelo-voice', matchOptions: { ignoreVary: true }, rangeRequests: true },
          },
        ],
      },
      manifest: {
        id: './',
        name: 'Tavelo',
        short_name: 'Tavelo',
        description: 'Calculadora científica, gráfica y simbólica que funciona sin conexión.',
        lang: 'es',
        display: 'standalone',
        theme_color: '#0f1417',
        background_color: '#23282e',
        icons: [{ src: 'icon.svg', sizes: 'any', type: 'image/svg+xml', purpose: 'any' }],
      },
    }),
  ],
})
