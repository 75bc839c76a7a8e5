// What the browser tests do first: build the application, serve it, and leave its address to their workers.
import { serveForTests } from './setup.mjs'

export default async function serve() {
  const { address, close } = await serveForTests()
  process.env.TAVELO_ADDRESS = address
  return close
}
