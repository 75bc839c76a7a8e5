import { expect, test } from 'vitest'
import { loadAlgebra } from '../cas/in-node.ts'
import { constantAsLetter, magnitudesAmong } from './constant-as-letter.ts'

const { default: Algebra } = await loadAlgebra()
const algebra = new Algebra()

test.each([
  ['M=1000*(1+i)^3', 'i'],
  ['I=C*i*t', 'i'],
  ['a=C*i/(1-(1+i)^(-n))', 'i'],
  ['V=10*i', 'i'],
  ['c=e*a', 'e'],
  ['b=a*sqrt(1-e^2)', 'e'],
  ['F=k*e^2/r^2', 'e'],
  ['m=M*i*t/(z*F)', 'i'],
  ['n=sin(i)/sin(pi/6)', 'i'],
  ['K=1e5*t', undefined],
  ['A=e^2-1', undefined],
  ['N=C*e^(k*t)', undefined],
  ['y=e*x', undefined],
  ['N/e=N*e^(-k*t)', undefined],
  ['S=ln(2*e)', undefined],
  ['a=3*i', undefined],
  ['Z=3+4*i', undefined],
  ['Z=2-i', undefined],
  ['w=R*i', undefined],
  ['V=5*e^(i*pi/6)', undefined],
  ['Z=abs(3+i*X)', undefined],
  ['r=cos(theta)+i*sin(theta)', undefined],
])('in %s, %s is a letter, as for the algebra engine', async (equation, letter) => {
  const { warnings = [] } = (await algebra.run({ op: 'evaluate', expr: equation, typed: true })) as {
    warnings?: string[]
  }
  const told = warnings.map((warning) => /^«([ei])» es aquí una letra/.exec(warning)?.[1]).find(Boolean)
  expect([constantAsLetter(equation), told]).toEqual([letter, letter])
})

test.each(['V=e*(1-e^(-t/T))', 'I=(e/R)*e^(-k)'])('the first e of %s may be a letter', async (equation) => {
  expect(constantAsLetter(equation)).toBe('e')
  expect(await algebra.run({ op: 'evaluate', expr: equation, typed: true })).toMatchObject({
    error: expect.stringContaining('¿e es el número'),
  })
})

test.each([
  ['e^2 - 4e + i', 'e,i'],
  ['V + e = R·t', 'e,i'],
  ['q e^(-q)', 'i'],
  ['5e^2t', 'i'],
  ['e⁻ᵗ', 'i'],
])('the magnitudes among e and i in %s', (typed, letters) => {
  expect(magnitudesAmong(typed).join()).toBe(letters)
})
