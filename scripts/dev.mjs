// npm run dev: the development server, with reload on every change.
import { installPackages, preparePython, run } from './setup.mjs'

installPackages()
preparePython()
run('vite', ...process.argv.slice(2))
