export type Clip = readonly [file: string, seconds: number]

/**
 * The recorded sentences, by their exact spoken text; their files go in `public/video_voz`.
 * None is shipped: a clip takes the place of the device's own voice, so it has to sound better than a phone's.
 */
export const NarrationManifest = { frases: {} as Record<string, Clip> }

export function clipFor(text: string): Clip | undefined {
  return Object.hasOwn(NarrationManifest.frases, text) ? NarrationManifest.frases[text] : undefined
}

export function clipAddress([file]: Clip): string {
  return new URL(`video_voz/${file}`, document.baseURI).href
}

/** Has the text's clip in the cache by the time that it is wanted. */
export function prefetchClip(text: string): void {
  const clip = clipFor(text)
  if (clip) fetch(clipAddress(clip)).catch(() => {})
}
