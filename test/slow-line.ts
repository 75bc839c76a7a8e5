import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as delay } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'

/** What a phone gets when thirty of them share the line of a classroom. */
const BYTES_PER_SECOND = 700_000 / 8
const DELAY_MS = 300
const PACKET = 1400
const A_MONTH_AGO = new Date(Date.now() - 30 * 24 * 3600 * 1000).toUTCString()

/**
 * The site behind a slow line that all requests share, those of workers too, which a browser's own slow motion leaves out.
 * Texts come compressed, and what has come once is kept, as from any server for the public.
 */
export async function openSlowLine(site: string) {
  let bytes = 0
  const waiting: { response: ServerResponse; rest: Buffer }[] = []

  const server = createServer(async ({ url, headers }, response) => {
    const known = headers['if-none-match']
    const answer = await fetch(new URL(url!, site), { headers: known ? { 'If-None-Match': known } : {} })
    const type = answer.headers.get('Content-Type') ?? ''
    const content = Buffer.from(await answer.arrayBuffer())
    const isText = /text|javascript|json|svg/.test(type)
    await delay(DELAY_MS)
    response.writeHead(answer.status, {
      'Content-Type': type,
      ETag: answer.headers.get('ETag') ?? '',
      'Last-Modified': A_MONTH_AGO,
      ...(isText && { 'Content-Encoding': 'gzip' }),
    })
    if (answer.status === 304) response.end()
    else waiting.push({ response, rest: isText ? gzipSync(content) : content })
  })

  // Packets of all answers take turns; what a closed connection still had to get costs nothing.
  const began = performance.now()
  let sent = 0
  const timer = setInterval(() => {
    const due = ((performance.now() - began) / 1000) * BYTES_PER_SECOND
    if (!waiting.length) sent = Math.max(sent, due)
    while (sent < due && waiting.length) {
      const answer = waiting.shift()!
      const packet = answer.rest.subarray(0, PACKET)
      if (answer.response.destroyed) continue
      answer.response.write(packet)
      answer.rest = answer.rest.subarray(PACKET)
      sent += packet.length
      bytes += packet.length
      if (answer.rest.length) waiting.push(answer)
      else answer.response.end()
    }
  }, 10)

  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    /** All that has been sent, and how long that takes by itself. */
    sent: () => ({ bytes, ms: (bytes / BYTES_PER_SECOND) * 1000 }),
    close() {
      clearInterval(timer)
      server.closeAllConnections()
      server.close()
    },
  }
}
