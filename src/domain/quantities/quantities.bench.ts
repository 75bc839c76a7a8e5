/*
 * Times the units engine on a parsed unit, whole lines, a LaTeX field and searches; each entry of
 * the exported table pairs a label with the function to run.
 */
import { evaluateUnitsLine } from './calculator/units-line.ts'
import { latexToUnitsText } from './calculator/units-text.ts'
import { searchUnits } from './units/search.ts'
import { parseUnit } from './units/unit.ts'
import { evaluateUnits } from './units-engine.ts'

/**
 * One run searches every beginning of the word, so presión costs seven searches, not one.
 */
const typed = (word: string) => () => {
  for (let end = 1; end <= word.length; end++) searchUnits(word.slice(0, end), 6)
}

/** A unit's text under 1 ms; a search, for each letter typed, under 4 ms. */
export default {
  'J/(kg·K)': () => parseUnit('J/(kg·K)'),
  '1/2 * 1200 kg * (25 m/s)^2 → kJ': () => evaluateUnits('1/2 * 1200 kg * (25 m/s)^2 → kJ'),
  'v^2 = v0^2 + 2*a*x': () => evaluateUnits('v^2 = v0^2 + 2*a*x'),
  "a formula field's 72 km/h → m/s": () =>
    evaluateUnitsLine(latexToUnitsText('72\\frac{km}{h}\\to\\frac{m}{s}', { vars: ['x', 'ans'] })),
  'search for m, nearly every unit': () => searchUnits('m', 6),
  'search for presión, 7 letters': typed('presión'),
}
