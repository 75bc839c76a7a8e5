/*
 * Compares LaTeX before and after `withoutMarkup`, and checks that the reader of formulas takes an
 * inherited property name for a plain word.
 */
import { expect, test } from 'vitest'
import { latexToEngineText } from './engine-text.ts'
import { withoutMarkup } from './markup.ts'

const tex = String.raw

test.each([
  [tex`\href{https://example.org/{a}}{1}+2`, '{1}+2'],
  [tex`\frac{\class{a}{\style{opacity:0}{x}}}{\textcolor{white}{2}}`, tex`\frac{{{x}}}{{2}}`],
  [tex`\bbox[red]{1}\phantom{0}`, '{1}'],
  [tex`\^^68ref{a}{1}`, tex`\^68ref{a}{1}`],
  [tex`\begin{pmatrix}1\\href\end{pmatrix}`, tex`\begin{pmatrix}1\\href\end{pmatrix}`],
  [tex`2\toString`, tex`2\mathrm{toString}`],
])('%s is pasted as %s', (latex, clean) => {
  // Each command removed leaves a blank behind, so blanks are dropped before comparing.
  expect(withoutMarkup(latex).replaceAll(' ', '')).toBe(clean)
})

test('a command with the name of an inherited property is an unknown word', () => {
  expect(latexToEngineText(tex`2\toString m`)).toBe('2*toString*m')
})
