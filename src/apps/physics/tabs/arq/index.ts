/*
 * Defines the flotation tab, whose mode setting chooses between a free cube, a cube on a
 * dynamometer and a crown. The bench asks solve for the experiment of the current mode, and the
 * controls change the settings and then refresh it. Controls that alter the cube, the liquid or
 * the tank go through settle, which also sends the free cube to its equilibrium, while the others
 * just refresh.
 */
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createBench, type Experiment, rowsWhen, substanceList } from '../../kit/stage/experiment.ts'
import { withUnit } from '../../kit/stage/readings.ts'
import { crown } from './crown.ts'
import { dropHeight, floatingCube, hangingCube } from './cube.ts'
import { FIELDS, type Move } from './settings.ts'

export default defineTab('flotación (Arquímedes)', FIELDS, (lab) => {
  const { settings } = lab
  lab.limit({
    // The lower limit is half an edge above the water, cut to tenths to match the step of d: an
    // edge of 2.5 cm gives −1.2 and not −1.25.
    d: () => [-Math.floor(5 * settings.a) / 10, settings.H0],
    // Who asks about a large cube need not look for its tank first.
    Lt: () => [1.05 * settings.a, Infinity],
  })
  // bench is declared just below and its solve needs move, so the lookup is put off until a call.
  // Calling move before createBench has returned would throw.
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
  // The height must be cleared before the refresh, or the experiment would be rebuilt with the old
  // one.
  function settle() {
    lab.assign({ y: null })
    refresh()
  }
  // Places the cube with its top at the rim first and starts the clock after, so the fall begins
  // from there. With reduced motion there is no fall to show, and it goes straight to equilibrium.
  function drop() {
    if (lab.reducedMotion) return settle()
    move({ y: dropHeight(settings) })
    clock.play()
  }

  const cm = withUnit('cm')
  const hasCube = () => settings.modo !== 'corona'
  // Rows for the cube and rows for the crown exclude each other through hasCube. The gold share is
  // stored as a fraction but shown and typed as a percentage, so 0.7 reads 70 %.
  const controls = [
    tgRow(unsaid(lab.segmented('modo', 'Modo', refresh))),
    tgRow(
      lab.showWhen(hasCube, substanceList(lab.select('mat', 'Cubo de', settle), 'Cubo')),
      substanceList(lab.select('liq', 'Líquido', settle)),
    ),
    rowsWhen(lab, hasCube, [
      saidAs(lab.slider('a', 'Arista del cubo', settle, cm), { name: 'a' }),
      saidAs(lab.slider('Lt', 'Lado del tanque', settle, cm), { name: 'Tanque' }),
      saidAs(lab.slider('H0', 'Agua al principio', settle, cm), { name: 'Nivel' }),
      lab.showWhen(
        () => settings.modo === 'dina',
        saidAs(lab.slider('d', 'Bajada del cubo d', refresh, cm), { name: 'd' }),
      ),
    ]),
    rowsWhen(lab, () => !hasCube(), [
      saidAs(lab.slider('m', 'Masa de la corona', refresh, withUnit('kg')), { name: 'm' }),
      lab.slider(
        'f',
        'Oro (en masa)',
        refresh,
        (f) => `${Math.round(100 * f)} %`,
        (percent) => percent / 100,
      ),
    ]),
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
