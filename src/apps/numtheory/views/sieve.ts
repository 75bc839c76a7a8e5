/*
 * Animates the sieve of Eratosthenes as a grid of numbered cells with a step player. The player
 * owns the frame number; on each step the message and the class of every existing cell are worked
 * out afresh from the record, so moving back needs no undoing. Cells are created in batches over
 * several animation frames, and a late one takes the class of the frame shown at that moment.
 */
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import { isTextField } from '../../../kit/keys.ts'
import { createStepPlayer } from '../../../kit/step-player.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h, svgElement } from '../../../shell/ui/dom.ts'
import type { SieveRecord } from '../arithmetic/sieves.ts'

export interface SieveView {
  el: HTMLElement
  stop(): void
  onKey(key: KeyEvent): boolean
}

const CELL = 28
const CELLS_A_FRAME = 100

/** The sieve of Eratosthenes, frame by frame: the start, one frame for each sieving prime, and the end. */
export function createSieveView(sieve: SieveRecord): SieveView {
  const { N, steps } = sieve
  // For N = 120 the sieving primes are 2, 3, 5 and 7: four steps, last frame 5, six frames in all.
  const lastFrame = steps.length + 1
  const columns = N <= 200 ? 10 : 20
  // Maps each crossed number to the index of the step that crosses it; if a number appeared in two
  // steps, the later would win.
  const crossedAt = new Map(steps.flatMap(({ crossed }, step) => crossed.map((k) => [k, step] as const)))
  const cells: SVGElement[] = []
  const drawing = svgElement('svg', {
    class: 'lgk-svg nt-sieve',
    viewBox: `0 0 ${columns * CELL} ${Math.ceil(N / columns) * CELL}`,
    'data-columns': columns,
    role: 'img',
    'aria-label': `Criba de Eratóstenes hasta ${N}`,
  })

  /** Draws the next cells, and those after them in the next frame: all at once would hold the page up. */
  function drawCells() {
    // Resumes at the number of cells already made. N = 400 takes four batches.
    const end = Math.min(N, cells.length + CELLS_A_FRAME)
    for (let at = cells.length; at < end; at++) {
      const cell = svgElement(
        'g',
        {
          transform: `translate(${(at % columns) * CELL} ${Math.floor(at / columns) * CELL})`,
          class: classOf(at + 1, player.index()),
        },
        svgElement('rect', { x: 1, y: 1, width: CELL - 2, height: CELL - 2, rx: 3 }),
        svgElement('text', { x: CELL / 2, y: CELL / 2 }, String(at + 1)),
      )
      cells.push(cell)
      drawing.append(cell)
    }
    if (end < N) requestAnimationFrame(drawCells)
  }

  // Frame f shows the effect of the steps with index below f. With N = 30 in frame 2, 9 is crossed
  // (step 1), 25 is still blank (step 2), 3 is current and 2 is prime, while 7 stays unmarked
  // until the last frame. In frame 0 `current` is 0, so nothing is marked but the 1. Crossing
  // classes repeat after eight.
  function classOf(k: number, frame: number): string {
    if (k === 1) return 'is-one'
    const step = crossedAt.get(k)
    if (step !== undefined) return step < frame ? `is-crossed by-${step % 8}` : ''
    const current = steps[frame - 1]?.p ?? 0
    return k === current ? 'is-current' : k < current || frame === lastFrame ? 'is-prime' : ''
  }

  const message = h('p.nt-sieve-message', { 'aria-live': 'polite' })
  const player = createStepPlayer({
    onStep(frame) {
      message.textContent = messageAt(sieve, frame)
      // The class is written only where it changes, which spares most cells on a typical step.
      for (const [at, cell] of cells.entries()) {
        const cls = classOf(at + 1, frame)
        if (cell.getAttribute('class') !== cls) cell.setAttribute('class', cls)
      }
    },
  })
  // The player is loaded first because drawing a cell asks it for the current frame.
  player.load(lastFrame + 1, true)
  drawCells()

  // Past either end the arrows go on to the next tab, as they do elsewhere.
  const arrows = shortcuts(player.el, {
    left: () => player.index() > 0 && player.prev(),
    right: () => player.index() < lastFrame && player.next(),
  })
  const signs = new Map([
    ['*', player.toggle],
    ['+', player.next],
    ['-', player.prev],
  ])
  return {
    el: h('.nt-sieving.lgk-stack', {}, h('.nt-sieve-head', {}, player.el, message), drawing),
    stop: player.stop,
    onKey(key) {
      const run = signs.get(key.ascii ?? '')
      // While a text field has the focus, the signs are left for typing.
      if (!run || isTextField(document.activeElement)) return arrows(key)
      run()
      return true
    },
  }
}

function messageAt({ N, steps, primes }: SieveRecord, frame: number): string {
  if (!frame) {
    return `Números del 2 al ${N}. Se tachan los múltiplos de cada primo p desde p², mientras p² ≤ ${N}.`
  }
  const step = steps[frame - 1]
  // The last frame has no step. The prime after the sieving ones is the first whose square exceeds
  // N: for 120 it is `primes[4]` = 11, as 121 > 120.
  if (!step) {
    return `Siguiente primo ${primes[steps.length]}: su cuadrado supera ${N}. Los no tachados son primos: hay ${primes.length}.`
  }
  const { p, crossed } = step
  // One multiple does occur: for N = 4 the prime 2 crosses just 4.
  const count = crossed.length > 1 ? `se tachan ${crossed.length} múltiplos` : 'se tacha 1 múltiplo'
  return `p = ${p}: ${count} (${crossed.slice(0, 8).join(', ')}${crossed.length > 8 ? '…' : ''}).`
}
