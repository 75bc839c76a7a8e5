/**
 * Stores those of the files that are missing, and drops all others; true when some were missing. The cache has the name
 * that the service worker's rule for these files uses (vite.config.ts).
 */
export async function keepFiles(
  cacheName: 'tavelo-python' | 'tavelo-voice',
  addresses: Iterable<string>,
): Promise<boolean> {
  const wanted = new Set(addresses)
  const cache = await caches.open(cacheName)
  const kept = new Set((await cache.keys()).map((request) => request.url))
  const missing = [...wanted].filter((address) => !kept.has(address))
  for (const address of missing) await cache.add(address)
  for (const address of kept) if (!wanted.has(address)) await cache.delete(address)
  return missing.length > 0
}
