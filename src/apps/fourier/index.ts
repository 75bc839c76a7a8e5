/*
 * Mounts the Fourier app as a frame with two tabs, one for the series and one for the DFT, and a
 * menu that acts on both. The frame gets factories for the views; each factory also stores its
 * view in a variable of `mount`, through which the menu entries reach it.
 */
import './style.css'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import { choicesMenu, optionsMenu } from '../../kit/menu.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { DFT_EXAMPLES } from './dft/examples.ts'
import { createDftView } from './dft/view.ts'
import { PRESET_OPTIONS } from './harmonics/presets.ts'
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
      tabs: TAB_NAMES,
      views: {
        serie: (api) => (seriesView = createFourierSeriesView(api)),
        dft: (api) => (dftView = createDftView(api)),
      },
      menu({ setTab }) {
        /** Opening a tab builds its view. */
        function series() {
          // The tab has to be opened first: `seriesView` is unset until the factory has run.
          setTab('serie')
          return seriesView
        }
        function dft() {
          setTab('dft')
          return dftView
        }
        // The entries call `series()` or `dft()` when chosen, not while the list is built, so
        // showing the menu does not switch tabs.
        return [
          optionsMenu('Señal', PRESET_OPTIONS, (id) => series().loadPreset(id)),
          optionsMenu('Tipo de serie', KINDS.inMenu, (kind) => series().setKind(kind)),
          optionsMenu('Vista inferior', LOWER_VIEWS.inMenu, (view) => series().setView2(view)),
          { label: 'Animar o pausar los epiciclos', run: () => series().togglePlay() },
          { label: 'Editar la función a trozos', run: () => series().editPieces() },
          choicesMenu('Ejemplos DFT/FFT', DFT_EXAMPLES, (signal) => dft().load(signal)),
        ]
      },
    })
  },
} satisfies AppModule
