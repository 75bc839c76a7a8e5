/*
 * Gathers the sheet's functions under their main names and answers the parser's questions about
 * them. A name is first led from alias to main name, then looked up in the map, and only then
 * offered to `functionOfTable`.
 */
import type { Signatures } from '../language/call-commas.ts'
import { AGGREGATES } from './aggregates.ts'
import type { SheetFunction } from './arguments.ts'
import { CONDITIONAL_AGGREGATES } from './criteria.ts'
import { FITS } from './fits.ts'
import { LABORATORY } from './laboratory.ts'
import { LOGIC } from './logic.ts'
import { LOOKUP } from './lookup.ts'
import { functionOfTable, MATHEMATICS } from './mathematics.ts'
import { FUNCTION_REFERENCE } from './reference.ts'
import { TEXTS } from './texts.ts'

/**
 * The key type makes the compiler demand an implementation for every name in the reference. Of two
 * groups with the same name, the later spread wins.
 */
const SHEET_FUNCTIONS: Record<keyof typeof FUNCTION_REFERENCE, SheetFunction> = {
  ...MATHEMATICS,
  ...AGGREGATES,
  ...CONDITIONAL_AGGREGATES,
  ...FITS,
  ...LABORATORY,
  ...LOGIC,
  ...TEXTS,
  ...LOOKUP,
}

/** English and accented names, each with the name that it stands for. */
const SHEET_FUNCTION_ALIASES: ReadonlyMap<string, string> = new Map(
  Object.entries(FUNCTION_REFERENCE).flatMap(([name, [, , ...aliases]]) =>
    aliases.map((alias) => [alias, name]),
  ),
)

const byName = new Map(Object.entries(SHEET_FUNCTIONS))

/** By a name in upper case. */
export const lookupSheetFunction = (name: string) => byName.get(mainName(name)) ?? functionOfTable(name)

const mainName = (name: string) => SHEET_FUNCTION_ALIASES.get(name) ?? name

export const SIGNATURES: Signatures = {
  isKnown: (name) => lookupSheetFunction(name) !== undefined,
  // An unknown name accepts any count.
  accepts: (name, count) => lookupSheetFunction(name)?.accepts(count) ?? true,
  takesNumber(name, place) {
    const [places] = FUNCTION_REFERENCE[mainName(name) as keyof typeof FUNCTION_REFERENCE] ?? ['']
    const wanted = places.split('; ')[place]
    // Judged by the parameter's text in the reference: for "rango; x" place 0 gives false, place 1
    // true, and place 2, beyond the list, false.
    return wanted !== undefined && !/^(?:"|(?:rango|tabla|valores)$)/.test(wanted)
  },
}
