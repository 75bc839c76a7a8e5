// npm run tour -- <id>…: takes the tour of these apps, or of all, and leaves a picture of every tab in .cache/tour/<id>/.
// THEME=aurora npm run tour takes it in another theme. For `npm run tour -- film`, see tour-film.mjs.
import path from 'node:path'
import { appsIn, installBrowser, installPackages, preparePython, root, run, say } from './setup.mjs'

installPackages()
installBrowser()
if (process.argv[2] === 'film') {
  const { tourFilm } = await import('./tour-film.mjs')
  process.exit((await tourFilm(process.argv.slice(3))) ? 0 : 1)
}
const apps = appsIn(process.argv.slice(2))
preparePython()
process.env.TOUR_APPS = apps.join()
process.env.TOUR_PICTURES = path.join(root, '.cache/tour')
const ok = run('playwright', 'test', 'test/tour.spec.ts', '--grep-invert=spoiled')
say(`the pictures are in ${process.env.TOUR_PICTURES}`)
process.exit(ok ? 0 : 1)
