import { expect, test } from 'vitest'
import { createRecall } from './recall.ts'

test.each([
  ['x', '-', 'x'],
  ['x', '+ - -', 'c x x'],
  ['x', '+ + + + - - -', 'c b a a b c x'],
  ['', '+ y - + -', 'c y y c y'], // an old text that is changed is being written
  ['c', '- + - -', 'c b c '], // the line that is still there is not the one looked for
])('from «%s», %s shows %s', (written, steps, shown) => {
  const line = { value: written }
  const recall = createRecall(line, () => ['a', 'b', 'c'])
  const after = steps.split(' ').map((step) => {
    if (step === 'y') line.value = step
    else recall.step(step === '+' ? 1 : -1)
    return line.value
  })
  expect(after.join(' ')).toBe(shown)
})
