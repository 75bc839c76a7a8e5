/**
 * The TypeScript sources of the project in that folder, for scripts that compute with them: `load` takes a file, as
 * `src/engines/typed/numbers.ts`, and gives what it exports.
 */
export async function openSources(root) {
  const { createServer } = await import('vite')
  const server = await createServer({
    root,
    logLevel: 'error',
    appType: 'custom',
    server: { middlewareMode: true, hmr: false, ws: false, watch: null },
    optimizeDeps: { noDiscovery: true, include: [] },
  })
  return { load: (file) => server.ssrLoadModule(`/${file}`), close: () => server.close() }
}
