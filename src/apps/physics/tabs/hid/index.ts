import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgRow } from '../../../../kit/frames/tool-parts.ts'
import { defineTab } from '../../kit/lab.ts'
import { createBench, type Experiment, rowsWhen, substanceList } from '../../kit/stage/experiment.ts'
import { withUnit } from '../../kit/stage/readings.ts'
import { barometer } from './barometer.ts'
import { press } from './press.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'
import { columnLimit, uTube } from './u-tube.ts'
import { vessels } from './vessels.ts'

export default defineTab('hidrostática (Stevin y Pascal)', FIELDS, (lab) => {
  const { settings } = lab
  const flow = { strength: 0, d1: settings.d1 }
  lab.limit({
    // Who asks for the pressure 3 m below the surface need not fill the vessel first.
    h: () => [settings.depth, Infinity],
    depth: () => [0, settings.h],
    hB: () => [0, columnLimit(settings)],
  })
  const move: Move = (changes) => bench.move(changes)
  const bench = createBench(lab, {
    label: 'Hidrostática. Arrastra la sonda, el émbolo pequeño o la columna añadida (o ▲ ▼).',
    graphLabel: 'Gráfica de hidrostática',
    graphStyle: settings.gstyle,
    ornamental: true,
    solve(): Experiment {
      const { modo } = settings
      if (lab.reducedMotion) flow.d1 = settings.d1
      return modo === 'prensa'
        ? press(settings, move, flow)
        : { prof: vessels, u: uTube, baro: barometer }[modo](settings, move)
    },
  })
  const { refresh } = bench
  const cm = withUnit('cm')
  const inMode = (modo: Settings['modo']) => () => settings.modo === modo

  const controls = [
    tgRow(unsaid(lab.segmented('modo', 'Modo', refresh))),
    rowsWhen(
      lab,
      inMode('prof'),
      [
        substanceList(lab.select('liq', 'Líquido', refresh)),
        substanceList(lab.select('sup', 'Capa de arriba', refresh), 'Arriba'),
      ],
      [
        saidAs(lab.slider('h', 'Altura del líquido', refresh, cm), { name: 'Altura' }),
        lab.showWhen(
          () => settings.sup !== 'ninguna',
          saidAs(lab.slider('hSup', 'Altura de la capa', refresh, cm), { name: 'Capa' }),
        ),
        // The answer names it.
        unsaid(lab.slider('depth', 'Sonda a', refresh, cm)),
      ],
    ),
    rowsWhen(lab, inMode('prensa'), substanceList(lab.select('liqP', 'Líquido', refresh)), [
      saidAs(lab.slider('D1', 'Émbolo pequeño D₁', refresh, cm), { name: 'D₁' }),
      saidAs(lab.slider('D2', 'Émbolo grande D₂', refresh, cm), { name: 'D₂' }),
      saidAs(lab.slider('M', 'Carga M', refresh, withUnit('kg', 4)), { name: 'M' }),
      saidAs(lab.slider('dz0', 'Desnivel inicial', refresh, cm), { name: 'Desnivel' }),
      saidAs(lab.slider('d1', 'Bajada d₁', refresh, cm), { name: 'd₁' }),
    ]),
    rowsWhen(
      lab,
      inMode('u'),
      [
        substanceList(lab.select('A', 'Líquido del tubo', refresh), 'Tubo'),
        substanceList(lab.select('B', 'Líquido añadido', refresh), 'Añadido'),
      ],
      saidAs(lab.slider('hB', 'Columna añadida', refresh, cm), { name: 'Columna' }),
    ),
    rowsWhen(lab, inMode('baro'), substanceList(lab.select('liqB', 'Líquido', refresh)), [
      lab.slider('z', 'Altitud', refresh, withUnit('m', 4)),
      saidAs(lab.slider('theta', 'Inclinación del tubo', refresh, withUnit('°')), { name: 'Inclinación' }),
    ]),
  ]
  return {
    ...bench.view({ controls, isCalculator: true }),
    menu: () => [lab.choices('modo', 'Modo', refresh)],
  }
})
