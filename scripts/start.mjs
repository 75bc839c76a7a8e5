// npm start: sets up what is missing, builds and serves the application.
import { build, installPackages, preparePython, root, say } from './setup.mjs'

installPackages()
preparePython()
build()

const { preview } = await import('vite')
const server = await preview({ root, preview: { port: Number(process.env.PORT ?? 4173), host: '127.0.0.1' } })
say(`Tavelo is at ${server.resolvedUrls.local[0]} (Ctrl+C ends it)`)
