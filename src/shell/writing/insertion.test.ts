/*
 * Checks the decisions of `roomFor` by carrying them out on a line of text. `written` cuts a
 * marked line into what is before, in and after the brackets, asks for the room, and puts the
 * pieces together as that room says, so a table row needs only a line, an insertion and the
 * expected result. The tables go from old values through chosen text and factors to cases that
 * need further flags of the place.
 */
import { expect, test } from 'vitest'
import { asOneValue } from '../../engines/text/one-value.ts'
import { type Insertion, type Place, roomFor } from './insertion.ts'

/** A line with what is selected in brackets ⟦ ⟧, or ‹ › where the app has selected it, and what it becomes. */
function written(line: string, { text, kind }: Insertion, more: Partial<Place> = {}): string {
  // A line without brackets would match nothing and count as empty, so each row marks its caret or
  // selection, if only with ⟦⟧. The opening bracket alone sets `isOld`; `more` is spread last and
  // can override what is derived here.
  const [, before = '', open, selected = '', after = ''] = /^(.*?)([⟦‹])(.*)[⟧›](.*)$/s.exec(line) ?? []
  const isNumber = /^-?[\d.]+$/.test(selected)
  const room = roomFor({ text, kind }, { before, selected, after, isOld: open === '‹', isNumber, ...more })
  if (!room) return before + selected + after
  const [sign, rest] = [selected.slice(0, room.skipped), selected.slice(room.skipped)]
  const held = { replaced: '', kept: rest, bracketed: asOneValue(rest), enclosed: '' }[room.selected]
  const inside = room.selected === 'enclosed' ? `${rest})` : ''
  return before + sign + held + room.before + text + inside + room.after + after
}

// A plain 2 gives way to - because a sign may begin another number, while x^2 goes on with +.
// Brackets depend on the operator too: 2/3 stays bare before * but becomes (2/3)². The second ° on
// 45° gets null, which leaves the line alone.
test.each([
  ['‹360›', '°', '360°'],
  ['‹45°›', '°', '45°'],
  ['‹5›', '^2', '5^2'],
  ['‹5›', ' mod ', '5 mod '],
  ['‹3+2›', '!', '(3+2)!'],
  ['‹3+2›', '%', '(3+2)%'],
  ['‹3+2›', '*', '(3+2)*'],
  ['‹2/3›', '*', '2/3*'],
  ['‹2/3›', '²', '(2/3)²'],
  ['‹-1.25›', '^2', '(-1.25)^2'],
  ['‹2,5›', '^2', '2,5^2'],
  ['‹1, 2, 3›', '*', '1, 2, 3*'],
  ['‹x = 3›', '^2', 'x = 3^2'],
  ['‹x^2›', '+', 'x^2+'],
  ['‹2›', '+', '+'],
  ['‹2›', '-', '-'],
  ['‹2›', ',', '2,'],
  ['‹f(2›', ')', 'f(2)'],
  ['‹x+1›', '=', 'x+1='],
  ['‹x+1›', 'sqrt(', 'sqrt('],
  ['‹x+1›', '7', '7'],
  ['‹ft›', '°', '°'],
  ['‹p∧q›', '→', 'p∧q→'],
  ['‹A∪B›', 'ᶜ', '(A∪B)ᶜ'],
  ['‹p∧q›', "'", "(p∧q)'"],
  ['‹← 35 m/s›', '→ 20 m/s', '→ 20 m/s'],
])('what the app has selected: %s and %j make %j', (line, text, held) =>
  expect(written(line, { text })).toBe(held),
)

// In 3⟦-4⟧ an operand stands before the minus, so `skipped` is 1 and only the 4 is taken: 3-4^2.
// With nothing before it, the minus belongs to the value: (-4)^2.
test.each([
  ['⟦3+4⟧', '^2', '(3+4)^2'],
  ['2·⟦3+4⟧·5', '%', '2·(3+4)%·5'],
  ['3⟦-4⟧', '^2', '3-4^2'],
  ['⟦-4⟧', '^2', '(-4)^2'],
  ['1+⟦x⟧', '°', '1+x°'],
  ['⟦3+4⟧', 'sqrt(', 'sqrt(3+4)'],
  ['2·⟦x+1⟧', 'derivar(', '2·derivar(x+1)'],
  ['⟦3+4⟧', '/', '(3+4)/'],
  ['⟦3+4⟧', '*', '*'],
  ['⟦3+4⟧', '+', '+'],
  ['⟦3+4⟧', '=', '='],
  ['3⟦+⟧4', '^', '3^4'],
  ['⟦3+4⟧', 'x', 'x'],
])('what a person has selected: %s and %j make %j', (line, text, held) =>
  expect(written(line, { text })).toBe(held),
)

// After 12, pi needs no sign, but e and ans get one, since 2e followed by 3 would read as 2000. A
// replaced selection counts for nothing: in 12⟦34⟧ the 5 meets the 12.
test.each([
  ['12⟦⟧', '5', '12*5'],
  ['⟦⟧12', '5', '5*12'],
  ['x⟦⟧', '5', 'x*5'],
  ['x⟦⟧', '(2+3)', 'x*(2+3)'],
  ['(2+3)⟦⟧', '5', '(2+3)*5'],
  ['45°⟦⟧', '5', '45°*5'],
  ['12⟦⟧', 'pi', '12pi'],
  ['⟦⟧12', 'pi', 'pi*12'],
  ['2⟦⟧', 'e', '2*e'],
  ['12⟦⟧', 'ans', '12*ans'],
  ['⟦⟧x', '5', '5x'],
  ['12+⟦⟧', '5', '12+5'],
  ['sqrt(⟦⟧)', '5', 'sqrt(5)'],
  ['12⟦34⟧', '5', '12*5'],
])('a value: %s and %j make %j', (line, text, held) =>
  expect(written(line, { text, kind: 'value' })).toBe(held),
)

// `as const` keeps each `kind` a literal, which `Insertion` demands. Without a kind, 159 is no
// value and joins 3.14 with no sign; with `isPutIn`, a bare digit is enough for a *.
test.each([
  ['a pasted text stays what it is', '3.14⟦⟧', { text: '159' }, {}, '3.14159'],
  ['a digit behind an answer multiplies it', '1+⟦5⟧', { text: '3' }, { isPutIn: true }, '1+5*3'],
  ['and so does another answer', '⟦2+3i⟧', { text: '2', kind: 'value' }, { isPutIn: true }, '(2+3i)*2'],
  ['an operator takes all of it', '⟦2+3i⟧', { text: '^2' }, { isPutIn: true }, '(2+3i)^2'],
  ['which a sum needs no brackets for', '⟦2+3i⟧', { text: '+' }, { isPutIn: true }, '2+3i+'],
  ['- begins an arrow there', '‹p&q›', { text: '-' }, { isLogic: true }, 'p&q-'],
  ['! is a negation in logic', '‹p&q›', { text: '!' }, { isLogic: true }, '!'],
  [
    '− subtracts from a number that was answered',
    '‹3›',
    { text: '-', kind: 'operator' },
    { isAnswered: true },
    '3-',
  ],
  ['÷ goes on from an old value', '‹10›', { text: '/', kind: 'operator' }, {}, '10/'],
  ['and so does a typed bar', '‹10›', { text: '/' }, {}, '10/'],
  ['□/□ begins anew', '‹10›', { text: '/', kind: 'fraction' }, {}, '/'],
  ['also where a line has answers', '⟦⟧', { text: '/', kind: 'fraction' }, { hasAnswer: true }, '/'],
  ['but divides what is being typed', '1⟦⟧', { text: '/', kind: 'fraction' }, {}, '1/'],
  ['(−) is the sign of another', '‹3+2›', { text: '-', kind: 'sign' }, { isAnswered: true }, '-'],
  ['a typed − may be one', '‹3›', { text: '-' }, { isAnswered: true }, '-'],
  ['a set goes on with it', '‹A∪B›', { text: '-' }, { isAnswered: true }, 'A∪B-'],
  ['an empty line goes on from the last answer', '⟦⟧', { text: '°' }, { hasAnswer: true }, 'ans°'],
  ['also with a relation', '⟦⟧', { text: '=' }, { hasAnswer: true }, 'ans='],
  ['a root of index 3 begins anew', '⟦⟧', { text: '³√' }, { hasAnswer: true }, '³√'],
  ['and with a comma', '⟦⟧', { text: ',' }, { hasAnswer: true }, 'ans,'],
  ['and without an answer nothing is added', '⟦⟧', { text: '°' }, {}, '°'],
] as const)('%s', (_, line, insertion, more, held) => expect(written(line, insertion, more)).toBe(held))
