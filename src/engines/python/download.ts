/** A file of this site, read with `read`. An error's message is a reason in Spanish. */
export async function download<T>(url: string, read: (response: Response) => Promise<T>): Promise<T> {
  const response = await fetch(url).catch(() => interrupted(url))
  const isPage = response.headers.get('Content-Type')?.startsWith('text/html') // how some servers say "not found"
  if (!response.ok || isPage) throw new Error(`falta el archivo ${fileName(url)}.`)
  return read(response).catch(() => interrupted(url))
}

/** A file of known size, for a caller that cannot wait for a promise. Ending the worker meanwhile interrupts it too. */
export function downloadNow(url: string, bytes: number): Uint8Array {
  const request = new XMLHttpRequest()
  request.open('GET', url, false)
  request.responseType = 'arraybuffer'
  try {
    request.send()
  } catch {
    interrupted(url)
  }
  return request.response?.byteLength === bytes ? new Uint8Array(request.response) : interrupted(url)
}

export class InterruptedDownload extends Error {}

export function interrupted(url: string): never {
  throw new InterruptedDownload(
    `la descarga de ${fileName(url)} se interrumpió. Revisa tu conexión y vuelve a intentarlo.`,
  )
}

const fileName = (url: string) => url.slice(url.lastIndexOf('/') + 1)
