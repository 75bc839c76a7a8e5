/*
 * Builds a second version of the program into a temporary folder, previews it on a free port and
 * puts a small proxy before both versions. The proxy reads `site` and `isArriving` anew for each
 * request, so `publishNext` changes what the same address serves without a restart. The caller has
 * to call `close`, which stops both servers and deletes the folder.
 */
import { createHash } from 'node:crypto'
import fs from 'node:fs'
import { createServer, get } from 'node:http'
import type { AddressInfo } from 'node:net'
import os from 'node:os'
import path from 'node:path'
import { build, preview } from 'vite'

/**
 * The present build at an address where another one can be published over it: its program says another version, and the
 * same embedded Python is cut into other files.
 */
export async function serveTwoVersions(present: string) {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'tavelo-next-'))
  const publicDir = path.join(folder, 'public')
  fs.cpSync('public', publicDir, { recursive: true })
  // This has to come before the build, which copies `publicDir` into its output. It works on the
  // copy, so the pieces in `public` stay as they are.
  cutAnew(path.join(publicDir, 'python'))
  const options = { logLevel: 'error', build: { outDir: path.join(folder, 'dist') } } as const
  await build({ ...options, publicDir, plugins: [NEXT_VERSION] })
  const next = await preview({ ...options, preview: { port: 0, host: '127.0.0.1' } })

  let site = present
  let isArriving = (_file: string) => true
  const server = createServer(({ url }, response) => {
    // Cutting the connection gives the browser a network error, not an HTTP status.
    if (!isArriving(url!)) return response.destroy()
    const request = get(new URL(url!, site), { agent: false }, (answer) => {
      // Of the headers, only the content type is passed on.
      response.writeHead(answer.statusCode!, { 'Content-Type': answer.headers['content-type'] ?? '' })
      answer.pipe(response)
    })
    // At the end of the test some files are still on their way.
    request.on('error', () => response.destroy())
  })
  // Port 0 lets the system choose, so the address can be read only once the server listens.
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    /** Some files may not arrive, as when the line breaks. */
    publishNext(arrives = isArriving) {
      site = next.resolvedUrls!.local[0]!
      isArriving = arrives
    },
    close() {
      // Open connections would otherwise keep the server from closing.
      server.closeAllConnections()
      server.close()
      next.close()
      fs.rmSync(folder, { recursive: true })
    },
  }
}

const NEXT_VERSION = {
  name: 'next-version',
  enforce: 'pre',
  transform: (code: string, id: string) =>
    id.endsWith('/shell/version.ts') ? "export const VERSION = '99.0'" : code,
} as const

const PIECE_BYTES = 300_000

function cutAnew(python: string) {
  const place = path.join(python, 'manifest.json')
  const manifest: { files: Record<string, { pieces: string[] }> } = JSON.parse(fs.readFileSync(place, 'utf8'))
  for (const file of Object.values(manifest.files)) {
    // A file in one piece keeps its name in both versions.
    if (file.pieces.length === 1) continue
    const whole = Buffer.concat(file.pieces.map((name) => fs.readFileSync(path.join(python, name))))
    for (const name of file.pieces) fs.rmSync(path.join(python, name))
    // With 700,000 bytes this makes three pieces, of 300,000, 300,000 and 100,000, as `subarray`
    // stops at the end of the buffer.
    file.pieces = Array.from({ length: Math.ceil(whole.length / PIECE_BYTES) }, (_, i) => {
      const piece = whole.subarray(i * PIECE_BYTES, (i + 1) * PIECE_BYTES)
      const name = `next-${createHash('sha256').update(piece).digest('hex').slice(0, 16)}.bin`
      fs.writeFileSync(path.join(python, name), piece)
      return name
    })
  }
  fs.writeFileSync(place, JSON.stringify(manifest))
}
