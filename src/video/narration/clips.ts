import recorded from './clips.json'

export type Clip = readonly [file: string, seconds: number]

/**
 * The recorded sentences, by their exact spoken text; their files are in `public/video_voz`. Whoever changes a sentence
 * has it recorded with `npm run narrate`.
 */
export const NarrationManifest = { frases: recorded as unknown as Record<string, Clip> }

export function clipFor(text: string): Clip | undefined {
  return Object.hasOwn(NarrationManifest.frases, text) ? NarrationManifest.frases[text] : undefined
}

export function clipAddress([file]: Clip): string {
  return new URL(`video_voz/${file}`, document.baseURI).href
}

/** Has the text's clip in the cache by the time that it is wanted. */
export function prefetchClip(text: string): void {
  const clip = clipFor(text)
  if (clip && areAtHand()) fetch(clipAddress(clip)).catch(() => {})
}

let areKept = false

/** Whether clips can be played now: without a connection, only those that an earlier viewing has kept. */
export const areAtHand = () => areKept || navigator.onLine

/** Keeps all clips for viewings without a connection. */
export async function keepClips(): Promise<void> {
  if (!navigator.serviceWorker?.controller) return
  const clips = Object.values(NarrationManifest.frases)
  areKept = Boolean(await caches.match(clipAddress(clips.at(-1)!)))
  if (!navigator.onLine) return
  const wanted = new Set(clips.map(clipAddress))
  const cache = await caches.open('tavelo-voice') // the service worker answers from it too (vite.config.ts)
  for (const { url } of await cache.keys()) wanted.delete(url) || (await cache.delete(url))
  for (const address of wanted) await cache.add(address)
  areKept = true
}
