import { needed } from '../../../../kit/frames/needed.ts'
import { optional } from '../../../../kit/frames/optional.ts'
import { tgButton, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createBench, type Experiment, rowsWhen } from '../../kit/stage/experiment.ts'
import { withUnit } from '../../kit/stage/readings.ts'
import { crown } from './crown.ts'
import { dropHeight, floatingCube, hangingCube, lacksWater } from './cube.ts'
import { FIELDS, type Move } from './settings.ts'

export default defineTab('flotación (Arquímedes)', FIELDS, (lab) => {
  const { settings } = lab
  lab.limit({ d: () => [-Math.floor(5 * settings.a) / 10, settings.H0] })
  const move: Move = (changes) => bench.move(changes)
  const bench = createBench(lab, {
    label: 'Tanque con un cubo. Arrastra el cubo (o ▲ ▼) y suéltalo.',
    graphLabel: 'Gráfica de Arquímedes',
    graphStyle: settings.gstyle,
    moves: () => settings.modo === 'flota',
    solve(): Experiment {
      if (settings.modo === 'corona') return crown(settings, move)
      if (settings.modo === 'flota') return floatingCube(settings, move, lab.reducedMotion)
      return hangingCube(settings, move)
    },
  })
  const { refresh, clock } = bench
  function settle() {
    lab.assign({ y: null })
    refresh()
  }
  /** Nobody who asks about another cube has to look for its tank first, nor to fill that. */
  function changeCube() {
    const { a, Lt } = settings
    if (a >= Lt) lab.assign({ Lt: 3 * a, H0: 1.8 * a })
    else if (lacksWater(settings) && !lab.isMeant('H0')) lab.assign({ H0: 1.8 * a })
    settle()
  }
  function drop() {
    if (lab.reducedMotion) return settle()
    move({ y: dropHeight(settings) })
    clock.play()
  }

  const cm = withUnit('cm')
  const lowering = optional(lab.slider('d', 'Bajada del cubo d', refresh, cm))
  const hasCube = () => settings.modo !== 'corona'
  const [material, edge] = needed(
    optional(lab.showWhen(hasCube, lab.select('mat', 'Cubo de', changeCube)), 'ninguno'),
    optional(lab.slider('a', 'Arista del cubo', changeCube, cm)),
  )
  const controls = [
    tgRow(lab.segmented('modo', 'Modo', refresh)),
    tgRow(material, optional(lab.select('liq', 'Líquido', changeCube))),
    rowsWhen(lab, hasCube, [
      edge,
      optional(lab.slider('Lt', 'Lado del tanque', settle, cm), '30'),
      optional(lab.slider('H0', 'Agua al principio', settle, cm), '18'),
      lab.showWhen(() => settings.modo === 'dina', lowering),
    ]),
    rowsWhen(
      lab,
      () => !hasCube(),
      needed(
        lab.slider('m', 'Masa de la corona', refresh, withUnit('kg')),
        lab.slider(
          'f',
          'Oro (en masa)',
          refresh,
          (f) => `${Math.round(100 * f)} %`,
          (percent) => percent / 100,
        ),
      ),
    ),
  ]
  const transport = transportRow(
    clock,
    tgButton('Soltar desde arriba', drop),
    tgButton('Ir al equilibrio', settle),
  )
  return {
    ...bench.view({
      controls,
      transport: lab.showWhen(() => settings.modo === 'flota', transport),
      isCalculator: true,
    }),
    menu: () => [lab.choices('modo', 'Modo', refresh)],
  }
})
