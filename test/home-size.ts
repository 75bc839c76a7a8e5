import { gzipSync } from 'node:zlib'
import type { APIRequestContext } from '@playwright/test'

/** The compressed size of the scripts and styles that the page asks for before it shows anything. */
export async function homeBytes(request: APIRequestContext): Promise<number> {
  const page = await (await request.get('/')).text()
  const files = [...page.matchAll(/(?:src|href)="([^"]+\.(?:js|css))"/g)].map(([, file]) => file!)
  if (files.length < 2) throw new Error('The page names no script and style.')
  let bytes = 0
  for (const file of files) bytes += gzipSync(await (await request.get(file)).body()).length
  return bytes
}
