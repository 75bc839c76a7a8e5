// The program is for browsers back to those that vite.config.ts names. TypeScript refuses what they lack of the language (the
// `lib` of tsconfig.json), but knows of the page's functions only the newest state: these they lack, by MDN's compatibility
// data. A source may use one where it is there (`name?.(`), or when src/shell/older-browsers.ts puts it back.
import fs from 'node:fs'
import path from 'node:path'

const LACKING = [
  'AbortSignal.any',
  'Response.json',
  'URL.canParse',
  'URL.parse',
  ...'ariaNotify cancelVideoFrameCallback captureStream caretPositionFromPoint caretRangeFromPoint'.split(
    ' ',
  ),
  ...'checkVisibility computedStyleMap exitPictureInPicture getComposedRanges getHTML getPredictedEvents'.split(
    ' ',
  ),
  ...'getSetCookie hidePopover isContextLost moveBefore parseHTMLUnsafe requestClose requestIdleCallback'.split(
    ' ',
  ),
  ...'requestPictureInPicture requestVideoFrameCallback scrollIntoViewIfNeeded setHTML setHTMLUnsafe'.split(
    ' ',
  ),
  ...'setSinkId showPicker showPopover startViewTransition togglePopover vibrate'.split(' '),
]

const src = path.resolve(import.meta.dirname, '../src')
const read = (file) => fs.readFileSync(path.join(src, file), 'utf8')
const restored = [...read('shell/older-browsers.ts').matchAll(/(\w+) \?\?=/g)].map(([, name]) => name)
const names = LACKING.filter((name) => !restored.includes(name)).map((name) => name.replace('.', '\\.'))
const use = new RegExp(`\\b(${names.join('|')})\\(`)

let isSound = true
for (const file of fs.readdirSync(src, { recursive: true }).filter((name) => name.endsWith('.ts'))) {
  for (const [at, line] of read(file).split('\n').entries()) {
    const name = line.match(use)?.[1]
    if (!name) continue
    isSound = false
    console.error(`src/${file}:${at + 1}: some browsers that vite.config.ts names have no ${name}`)
  }
}
process.exit(isSound ? 0 : 1)
