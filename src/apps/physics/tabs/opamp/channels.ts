/*
 * Lists what the oscilloscope can show for a circuit, and derives each channel's visibility and
 * colour from that list and the settings.
 */
import { activeInputs, type Choice, extraChannels } from '../../../../domain/physics/op-amp/configurations.ts'
import { inputUnit, type Settings } from './settings.ts'

export interface Channel {
  key: string
  /** As in CH1. */
  n: number
  name: string
  title: string
  unit: string
  /** Which of the theme's six colours, from 0. */
  tone: number
  isExtra?: boolean
}

/** The inputs, the output, and what else the circuit lets one see. */
export function channelsOf(choice: Choice): Channel[] {
  const [name, unit] = choice.id === 'howland' ? ['IL', 'A'] : ['Vo', 'V']
  // The order here sets the numbers: with two inputs the output is channel 3 and the first extra
  // is 4.
  return [
    ...activeInputs(choice).map((name, k) => ({
      key: `u${k}`,
      name,
      title: `Entrada ${name}`,
      unit: inputUnit(name),
      tone: [2, 3, 4][k]!,
    })),
    { key: 'vo', name, title: 'Salida', unit, tone: 0 },
    ...extraChannels(choice).map((key, k) => ({
      key,
      name: key === 'y' ? 'vA' : key,
      title: EXTRAS[key],
      unit: 'V',
      tone: [4, 5][k]!,
      isExtra: true,
    })),
  ].map((channel, at) => ({ ...channel, n: at + 1 }))
}

/**
 * A stored choice for this circuit and channel wins, even when it is false. Without one, extras
 * start hidden, except `comp`, and the rest start visible.
 */
export const isVisible = ({ cfg, ocultos }: Settings, { key, isExtra }: Channel) =>
  !(ocultos[`${cfg}:${key}`] ?? (isExtra && key !== 'comp'))

/**
 * Tones count from 0 but the CSS variables from 1, so tone 0 reads `--plot-1`.
 */
export const colorOf = ({ tone }: Channel) => `var(--plot-${tone + 1})`

const EXTRAS = {
  y: 'salida del op-amp',
  y1: 'salida del op-amp A1',
  y2: 'salida del op-amp A2',
  vL: 'tensión en la carga',
  comp: 'comparador simple (sin histéresis)',
}
