import { replaceSuperscripts, superscriptNumber } from '../../quantities/dimensions.ts'
import { type ElementRecord, elementByZ, NOBLE_GASES } from './elements.ts'
import { CONFIGURATION_EXCEPTIONS, type ConfigurationException } from './exceptions.ts'

interface Subshell {
  /** Such as 3d. */
  sub: string
  n: number
  l: number
  /** Its electrons. */
  e: number
}

/** Subshells stand in filling order. */
export interface ElectronConfiguration {
  texto: string
  /** With the noble-gas core in brackets. */
  corta: string
  nucleo: ElementRecord | null
  capas: Subshell[]
  /** The subshells outside the core. */
  valencia: Subshell[]
  excepcion: ConfigurationException | null
  /** The short form that the rule alone would give. */
  madelung: string
}

export const MADELUNG_ORDER = '1s 2s 2p 3s 3p 4s 3d 4p 5s 4d 5p 6s 4f 5d 6p 7s 5f 6d 7p'
  .split(' ')
  .map((sub) => ({ sub, n: Number(sub[0]), l: 'spdf'.indexOf(sub[1]!) }))

export function electronConfiguration(atomicNumber: number): ElectronConfiguration {
  const element = elementByZ(Math.round(atomicNumber))
  if (!element) throw new Error('El número atómico va de 1 a 118.')
  const { z, periodo } = element
  const excepcion = CONFIGURATION_EXCEPTIONS[z] ?? null
  const nucleo = elementByZ(NOBLE_GASES[periodo - 2] ?? 0) ?? null
  const inCore = fill(nucleo?.z ?? 0).length
  const short = (subshells: Subshell[]) =>
    (nucleo ? `[${nucleo.simbolo}] ` : '') + written(subshells.slice(inCore))
  const capas = fill(z, excepcion?.cambios)
  return {
    texto: written(capas),
    corta: short(capas),
    nucleo,
    capas,
    valencia: capas.slice(inCore),
    excepcion,
    madelung: short(fill(z)),
  }
}

/** A line may break between two subshells. */
export const configurationLatex = (text: string) =>
  text
    .split(' ')
    .map((subshell) => `\\mathrm{${replaceSuperscripts(subshell, (count) => `^{${count}}`)}}`)
    .join('\\;\\allowbreak ')

/** From shell 1 to the highest that holds any. */
export function electronsPerShell(z: number): number[] {
  const shells: number[] = []
  for (const { n, e } of electronConfiguration(z).capas) shells[n - 1] = (shells[n - 1] ?? 0) + e
  return shells
}

/** The electrons in the shell of its period: none for palladium. */
export const valenceElectrons = (z: number) => electronsPerShell(z)[elementByZ(z)!.periodo - 1] ?? 0

/** The subshells outside the core, with the electrons of each orbital by Hund's rule. */
export function orbitalBoxes(z: number): { sub: string; boxes: number[] }[] {
  return electronConfiguration(z).valencia.map(({ sub, l, e }) => {
    const length = 2 * l + 1
    return { sub, boxes: Array.from({ length }, (_, at) => Number(e > at) + Number(e > at + length)) }
  })
}

function fill(electrons: number, changes: ConfigurationException['cambios'] = {}): Subshell[] {
  let left = electrons
  return MADELUNG_ORDER.map((subshell) => {
    const e = Math.min(left, 4 * subshell.l + 2)
    left -= e
    return { ...subshell, e: changes[subshell.sub] ?? e }
  }).filter(({ e }) => e > 0)
}

const written = (subshells: Subshell[]) => subshells.map(({ sub, e }) => sub + superscriptNumber(e)).join(' ')
