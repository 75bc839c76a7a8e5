/** The shape that the five tabs share: a form, a plot, numbers that may take a while, and a scene for the 3D app. */
import { runInSlices } from '../../../engines/slices.ts'
import { followQuestion } from '../../../kit/frames/answer.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import {
  formAndFigure,
  type TgTab,
  tg3dButton,
  tgButton,
  tgError,
  tgFill,
  tgNote,
  tgRow,
} from '../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import { createFieldPlot } from '../../../kit/plot/field/field-plot.ts'
import type { FieldLayer } from '../../../kit/plot/field/layers.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Range } from '../analysis/reading.ts'
import type { Scene } from '../scenes.ts'
import type { Api } from '../state.ts'

export interface MultivarTab extends TgTab {
  compute(): void
  to3D(): void
}

export interface Answer {
  nodes: Children[]
  /** Absent where there is nothing to draw, as with three variables. */
  picture?: { view: Range[]; layers: FieldLayer[] }
  scene?(): Scene
}

/** A computation that pauses now and then, or one that is done at once. It throws the sentence to show. */
type Work = () => Generator<void, Answer> | Answer

type Output = ReturnType<typeof createOutput>

/** An answer and its plot. A newer computation cancels an older one, and an error leaves nothing of the old answer. */
export function createOutput(plotTitle: string) {
  const el = h('.tg-out')
  const canvas = h('canvas.mv-canvas', { role: 'img', 'aria-label': plotTitle })
  const figure = h('figure.plot.mv-plotbox', { hidden: true }, canvas)
  const plot = createFieldPlot(canvas, { equal: true })
  const latest = createLatest()
  let current: Answer | undefined
  let running = Promise.resolve()

  function show(answer: Answer, notes: readonly string[]) {
    current = answer
    el.ariaBusy = 'false'
    // After the heading and what it is about.
    tgFill(el, ...answer.nodes.toSpliced(2, 0, notes.map(tgNote)))
    figure.hidden = !answer.picture
    if (answer.picture) plot.setView({ x: answer.picture.view[0]!, y: answer.picture.view[1]! })
    plot.draw(answer.picture?.layers ?? [])
  }

  return {
    el,
    figure,
    plot,
    /** The notes say how numbers were read. */
    run(work: Work, notes: readonly string[] = []) {
      el.ariaBusy = 'true'
      tgFill(el, tgNote('Calculando…'))
      running = latest.run(
        (signal) => {
          const started = work()
          return 'nodes' in started ? started : runInSlices(started, signal)
        },
        (answer) => show(answer, notes),
        ({ message }) => show({ nodes: [tgError(message)] }, notes),
      )
    },
    scene: () => running.then(() => current?.scene?.()),
    isBusy: () => el.ariaBusy === 'true',
    cancel: latest.cancel,
  }
}

interface TabParts {
  form: Children[]
  button?: string
  details: Children[]
  /** The first is the tab's answer; the others stand in its details. */
  outputs: [Output, ...Output[]]
  /** Emptied before each computation, and when the tab is thrown away. */
  exact: { show(): void }
  work: Work
  notes(): string[]
}

export function createTab(
  api: Api,
  { form, button = 'Calcular', details, outputs, exact, work, notes }: TabParts,
): MultivarTab {
  const [main, ...others] = outputs
  // Enter in its own section brings each into view.
  for (const { el } of others) el.ariaLive = 'polite'
  let isStale = true
  const typed = () =>
    [...el.querySelectorAll<HTMLInputElement>('.beside-form :is(input, select)')].map(({ value }) => value)
  /** Some fields only save: until the next computation, the answer stands back as it does while one writes. */
  const question = followQuestion(typed, () => [actions])

  function compute() {
    isStale = false
    question.answer()
    exact.show()
    main.run(work, notes())
  }

  async function to3D() {
    // The fields that only save may have changed since the last answer.
    compute()
    const scene = await main.scene()
    if (!scene?.items.length) return api.ctx.toast('No hay nada que dibujar en 3D.', 'info')
    for (const [k, item] of scene.items.entries()) {
      api.ctx.bus.emit('expr:plot3d', k ? item : { ...item, clear: true, box: scene.box })
    }
    api.ctx.bus.emit('app:open', { id: 'graph3d' })
  }

  const actions = tgRow(tgButton(button, compute, { primary: true }), tg3dButton(to3D, 'Ver en 3D'))
  const el = h(
    '.mv',
    { onchange: question.compare },
    formAndFigure({
      form: [...form.flat(), actions],
      answer: main.el,
      figure: main.figure,
      isResult: true,
      details: details.flat(),
    }),
  )
  return {
    el,
    compute,
    to3D,
    render() {
      if (isStale) compute()
    },
    onHide() {
      isStale ||= outputs.some((output) => output.isBusy())
      for (const output of outputs) output.cancel()
    },
    refreshColors() {
      for (const { plot } of outputs) plot.refresh()
    },
    destroy() {
      exact.show()
      for (const { plot } of outputs) plot.dispose()
    },
  }
}

/** A box with a quarter of its larger side added all round. */
export function widened(box: Range[]): Range[] {
  const margin = Math.max(...box.map(([from, to]) => to - from)) / 4 || 1
  return box.map(([from, to]) => [from - margin, to + margin])
}
