// The promotional reel and the lessons, without a voice: `?film=reel/2` or `?film=history` starts at that chapter.
import './apps.ts'
import { loadFilmFonts } from '../../../src/video/fonts.ts'
import { prepareChapter } from '../../../src/video/frame.ts'
import { chooseReel } from '../../../src/video/reel/list.ts'
import { VT } from '../../../src/video/timeline.ts'
import { CHAPTERS, choose, probes } from './probes.ts'

chooseReel()
await Promise.all([loadFilmFonts(), ...Object.values(VT.partes).flat().map(prepareChapter)])
// Set only after fonts and chapters are ready, so whoever finds probes on the window need not wait
// for them.
Object.assign(window, { probes })

const query = new URLSearchParams(location.search)
// With still in the address no playback loop starts. Otherwise the first chapter whose name
// contains the query is taken, or the very first if none does.
if (!query.has('still'))
  play(CHAPTERS.find((name) => name.includes(query.get('film') ?? 'reel')) ?? CHAPTERS[0]!)

function play(first: string) {
  const canvas = document.querySelector('canvas')!
  const button = document.querySelector('button')!
  const list = document.querySelector('select')!
  const clock = document.querySelector('input')!
  let playing = true
  let before = performance.now()

  list.append(...CHAPTERS.map((name) => new Option(name, name, false, name === first)))
  list.onchange = start
  button.onclick = () => {
    playing = !playing
    button.textContent = playing ? 'Pausa' : 'Seguir'
  }
  // The list has to be filled by now, because start reads the chapter from it.
  start()
  requestAnimationFrame(frame)

  function start() {
    const { inicio } = choose(list.value)
    clock.max = String(VT.total)
    clock.valueAsNumber = inicio
  }

  function frame(now: number) {
    // The clock input itself holds the film's time in seconds. The first frame's timestamp can lie
    // before the initial reading, hence the floor of zero.
    if (playing) clock.valueAsNumber += Math.max(0, now - before) / 1000
    // Updated during a pause too, or resuming would skip ahead by the whole pause.
    before = now
    VT.dibujar(canvas.getContext('2d')!, clock.valueAsNumber, canvas.width, canvas.height, {
      subtitulos: true,
    })
    requestAnimationFrame(frame)
  }
}
