/** A file of this site, read with `read`. An error's message is a reason in Spanish. */
export async function download<T>(url: string, read: (response: Response) => Promise<T>): Promise<T> {
  const response = await fetch(url).catch(() => interrupted(url))
  const isPage = response.headers.get('Content-Type')?.startsWith('text/html') // how some servers say "not found"
  if (!response.ok || isPage) throw new Error(`falta el archivo ${fileName(url)}.`)
  return read(response).catch(() => interrupted(url))
}

export function interrupted(url: string): never {
  throw new Error(`la descarga de ${fileName(url)} se interrumpió. Revisa tu conexión y vuelve a intentarlo.`)
}

const fileName = (url: string) => url.slice(url.lastIndexOf('/') + 1)
