import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { DFT_EXAMPLES } from './dft/examples.ts'
import { createDftView } from './dft/view.ts'
import { PRESET_IDS, presetName } from './harmonics/presets.ts'
import { createFourierSeriesView, KINDS, LOWER_VIEWS } from './series/view.ts'
import { fourierSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'

export default {
  mount(host, ctx) {
    let seriesView: ReturnType<typeof createFourierSeriesView>
    let dftView: ReturnType<typeof createDftView>

    return createTgApp(host, ctx, {
      id: 'fourier',
      schema: fourierSchema,
      tabs: [
        ['serie', TAB_NAMES.serie, (api) => (seriesView = createFourierSeriesView(api))],
        ['dft', TAB_NAMES.dft, (api) => (dftView = createDftView(api))],
      ],
      menu({ setTab }) {
        /** An entry that first opens its tab, which builds the view. */
        const entry = (label: string, act: () => void, tab = 'serie') => ({
          label,
          run() {
            setTab(tab)
            act()
          },
        })
        return [
          {
            label: 'Señal',
            children: PRESET_IDS.map((id) => entry(presetName(id), () => seriesView.loadPreset(id))),
          },
          {
            label: 'Tipo de serie',
            children: KINDS.map(([kind, , label]) => entry(label, () => seriesView.setKind(kind))),
          },
          {
            label: 'Vista inferior',
            children: LOWER_VIEWS.map(([view, , label]) => entry(label, () => seriesView.setView2(view))),
          },
          entry('Animar o pausar los epiciclos', () => seriesView.togglePlay()),
          entry('Editar la función a trozos', () => seriesView.editPieces()),
          {
            label: 'Ejemplos DFT/FFT',
            children: DFT_EXAMPLES.map(({ label }, index) =>
              entry(label, () => dftView.loadExample(index), 'dft'),
            ),
          },
        ]
      },
    })
  },
} satisfies AppModule
