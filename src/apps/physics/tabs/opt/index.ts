/*
 * Builds the tab where an object stands before a mirror or a thin lens. The settings are traced
 * into one `bench`, and the drawing, verdict, readouts, legend, notes and worked steps are all
 * derived from it. `trace` recomputes these without moving the view, while `update` also fits it
 * again. Controls, examples and dragging all end in one of the two.
 */
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgExamples, tgFill, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { nearestNamedPoint } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { snapTo } from '../../kit/fields.ts'
import { defineTab, simulationView } from '../../kit/lab.ts'
import { createLegend, createReadouts, setText } from '../../kit/readouts.ts'
import { drawScene, RAY_TONES, sceneBounds } from './scene.ts'
import { ELEMENTS, EXAMPLES, FIELDS, traceBench } from './settings.ts'
import { describeImage, opticsSteps, rayNotes, readoutRows } from './texts.ts'

export default defineTab('espejos y lentes', FIELDS, (lab) => {
  const { settings } = lab
  let bench = traceBench(settings)

  const scene = lab.plane({
    label: 'Espejos y lentes: trazado de rayos',
    style: settings.style,
    axes: false,
    // Read through a closure, because `trace` replaces `bench` with a new object each time.
    bounds: () => sceneBounds(bench),
    draw: (ctx, vp, colors, { labels, width }) =>
      drawScene({ ctx, vp, colors, labels }, bench, settings.extensions, width),
    // The tip and its foot on the axis can be grabbed within 22 of the pointer; the name of the
    // nearest one comes back as `handle`.
    hit: (px, py, vp) => nearestNamedPoint(vp, { tip: bench.tip, foot: [bench.tip[0], 0] }, px, py, 22),
    onDrag(handle, x, y) {
      // `bench.side` gives the object's place on the axis the sign of the stored distance.
      // Dragging the foot changes only the distance and keeps the height.
      lab.assign({
        p: snapTo(FIELDS.p, bench.side * x),
        h: handle === 'tip' ? snapTo(FIELDS.h, y) : settings.h,
      })
      // Only a trace: fitting the view here would shift the drawing under the pointer during the
      // drag.
      trace()
    },
  })
  const [verdict, legend, notes] = [h('p.tg-big'), h('div'), h('div')]
  const readouts = createReadouts()
  const steps = lab.steps(() => opticsSteps(bench))

  function trace() {
    // Must come first, since everything below, including the callback given to `lab.steps`, reads
    // the new bench.
    bench = traceBench(settings)
    setText(verdict, describeImage(bench))
    readouts.set(readoutRows(bench))
    // Rays are numbered from 1 and the names from 0. Lenses and mirrors need separate lists, as
    // ray 3 goes through F in both but ray 2 doesn't mean the same.
    const names = (n: number) => `${n}: ${(bench.isLens ? LENS_RAYS : MIRROR_RAYS)[n - 1]}`
    tgFill(legend, createLegend(bench.rays.map(({ n }) => ({ name: names(n), tone: RAY_TONES[n]! }))))
    tgFill(notes, rayNotes(bench).map(tgNote))
    steps.refresh()
    scene.redraw()
  }
  function update() {
    trace()
    scene.fit()
  }
  trace()

  // Spread after each example, so these win: every example starts with the same aperture and all
  // its rays shown.
  const plain = { aperture: 20, ray1: true, ray2: true, ray3: true, ray4: true }
  const examples = EXAMPLES.map(([label, example]) => lab.entry(label, { ...example, ...plain }, update))
  // A checkbox is shown only if the chosen element has that many rays, so the fourth can be hidden
  // while its setting is kept.
  const rayChoice = (n: 1 | 2 | 3 | 4) =>
    lab.showWhen(() => n <= ELEMENTS[settings.kind].rays.length, lab.checkbox(`ray${n}`, `Rayo ${n}`, trace))

  return {
    ...simulationView({
      isCalculator: true,
      controls: [
        tgRow(lab.select('kind', 'Elemento', update)),
        tgRow(
          lab.showWhen(
            () => settings.kind !== 'plano',
            lab.slider('f', '|f| (cm)', update, undefined, Math.abs),
          ),
          lab.slider('p', 'd₀ (cm)', update, undefined, ofRealObject),
          lab.slider('h', 'h₀ (cm)', update),
          unsaid(lab.slider('aperture', 'abertura (cm)', update)),
        ),
        tgRow(
          ([1, 2, 3, 4] as const).map(rayChoice),
          lab.checkbox('extensions', 'Prolongaciones', scene.redraw),
        ),
        tgExamples(examples),
      ],
      scene: scene.el,
      transport: legend,
      output: [
        verdict,
        readouts.el,
        notes,
        steps.el,
        tgNote('Arrastra la punta del objeto, o su pie, sobre el dibujo.'),
      ],
    }),
    compute: update,
    menu: () => [{ label: 'Ejemplos', children: examples }],
  }
})

/** Where distances to the left are negative, an object at −20 cm is a real one; elsewhere it is a virtual one, which this bench lacks. */
const ofRealObject = (distance: number) => (distance < 0 ? Number.NaN : distance)

/**
 * Order matters here: position n − 1 names ray n in the legend.
 */
const LENS_RAYS = ['paralelo al eje', 'por el centro', 'por el foco F']
const MIRROR_RAYS = ['paralelo al eje', 'al vértice', 'por el foco F', 'por el centro C']
