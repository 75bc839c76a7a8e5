// npm run tour -- <id>…: takes the tour of these apps, or of all, and leaves a picture of every tab in .cache/tour/<id>/.
// THEME=aurora npm run tour takes it in another theme. For `npm run tour -- film`, see tour-film.mjs.
import path from 'node:path'
import { appsIn, installBrowser, installPackages, preparePython, readCall, root, run, say } from './setup.mjs'

const { words } = readCall({}, Number.POSITIVE_INFINITY)

installPackages()
installBrowser()
if (words[0] === 'film') {
  const { tourFilm } = await import('./tour-film.mjs')
  process.exit((await tourFilm(words.slice(1))) ? 0 : 1)
}
const apps = appsIn(words)
preparePython()
process.env.TOUR_APPS = apps.join()
process.env.TOUR_PICTURES = path.join(root, '.cache/tour')
const ok = run('playwright', 'test', 'test/tour.spec.ts', '--grep-invert=spoiled')
say(`the pictures are in ${process.env.TOUR_PICTURES}`)
process.exit(ok ? 0 : 1)
