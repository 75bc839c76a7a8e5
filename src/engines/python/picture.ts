/// <reference lib="webworker" />
import { downloadPieces } from './download.ts'

/** What the start of Python asks for: the picture of the memory at these addresses, or the one that it kept. */
export interface PictureRequest {
  urls: string[]
  kept?: Blob
}

/** First the sizes of what arrives, then the picture. */
export type PictureAnswer = number | Picture

export interface Picture {
  packed: Blob
  bytes: number
  /** What is not zero, with its places: most of starting is touching memory for the first time. */
  parts: [at: number, bytes: Uint8Array<ArrayBuffer>][]
}

// A worker of its own, because unpacking takes as long as everything else that the start of Python does meanwhile.
self.onmessage = async ({ data: { urls, kept } }: MessageEvent<PictureRequest>) => {
  const post = (answer: PictureAnswer, given: Transferable[] = []) => self.postMessage(answer, given)
  const packed = kept ?? (await downloadPieces(urls, post))
  const picture: Picture = { packed, ...(await unpack(await packed.arrayBuffer())) }
  post(
    picture,
    picture.parts.map(([, { buffer }]) => buffer),
  )
}

// Like an error of the script itself, a rejection reaches whoever started this worker.
self.onunhandledrejection = ({ reason }) => {
  throw reason
}

/** Written and read by hand: piping the stream takes twice as long. Damage shows in the format's checksum. */
async function unpack(packed: ArrayBuffer): Promise<Omit<Picture, 'packed'>> {
  const { readable, writable } = new DecompressionStream('gzip')
  const writer = writable.getWriter()
  const written = Promise.all([writer.write(packed), writer.close()])
  written.catch(() => {}) // reading fails too, and tells it

  const reader = readable.getReader()
  const parts: Picture['parts'] = []
  for (let at = 0; ; ) {
    const { done, value } = await reader.read()
    if (done) return { bytes: at, parts }
    if (value.some((byte) => byte !== 0)) parts.push([at, value])
    at += value.length
  }
}
