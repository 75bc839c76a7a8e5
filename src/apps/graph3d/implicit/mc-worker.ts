import { messageOf } from '../../../engines/text/wording.ts'
import type { ImplicitSurfaceReply, ImplicitSurfaceRequest } from './client.ts'
import { extractSurface } from './sampling.ts'

const reply = (message: ImplicitSurfaceReply, transfer: Transferable[] = []) =>
  postMessage(message, { transfer })

addEventListener('message', ({ data: { id, ...job } }: MessageEvent<ImplicitSurfaceRequest>) => {
  try {
    const mesh = extractSurface(job)
    reply({ id, ...mesh }, [mesh.positions.buffer, mesh.indices.buffer])
  } catch (error) {
    reply({ id, error: messageOf(error) })
  }
})

// The expression library builds its parser when it is first used: better now than with somebody waiting.
extractSurface({ src: 'x^2 + y^2 + z^2 - 1', pv: {}, bounds: Array(3).fill([-2, 2]), n: 16 })
