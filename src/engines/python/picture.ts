/// <reference lib="webworker" />
import { download } from './download.ts'

/** What the start of Python asks for: the picture of the memory at an address, or the one that it kept. */
export interface PictureRequest {
  url: string
  kept?: Blob
}

export interface Picture {
  packed: Blob
  bytes: number
  /** What is not zero, with its places: most of starting is touching memory for the first time. */
  parts: [at: number, bytes: Uint8Array<ArrayBuffer>][]
}

// A worker of its own, because unpacking takes as long as everything else that the start of Python does meanwhile.
self.onmessage = async ({ data: { url, kept } }: MessageEvent<PictureRequest>) => {
  const packed = kept ?? (await download(url, (response) => response.blob()))
  const picture: Picture = { packed, ...(await unpack(await packed.arrayBuffer())) }
  self.postMessage(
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
