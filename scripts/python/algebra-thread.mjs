// The algebra package in a thread of Node. It speaks as src/engines/cas/worker.ts does.
import { parentPort } from 'node:worker_threads'
import { startAlgebra } from './start.mjs'

const starting = startAlgebra()

parentPort.on('message', async ({ type, id, request }) => {
  const python = await starting
  parentPort.postMessage(
    type === 'init'
      ? { type: 'ready', info: {}, files: {} }
      : { type: 'result', id, json: python.globals.get('answer')(JSON.stringify(request)) },
  )
})
