/*
 * Checks how `inOneLine` turns pasted columns, tables and equations into one line of items, and
 * which texts it leaves as they are.
 */
import { expect, test } from 'vitest'
import { inOneLine } from './pasting.ts'

// A heading is dropped only above at least two more rows: x, 1, 2 gives 1; 2, but x, 2 keeps both.
// One that may name a unit, such as n, comes back in front. A line break beside an operator stays,
// as in 2x and + 3.
test.each([
  ['1,5\t2\r\n3\t-4,5\r\n', '1,5, 2; 3, -4,5'],
  ['100\n220\n4,7k', '100; 220; 4,7k'],
  ['x\ty\n0\t0\n6\t4', '0, 0; 6, 4'],
  ['Resistencias\n100\n220', '100; 220'],
  ['R (kΩ)\n100\n220', 'R (kΩ); 100; 220'],
  ['R kΩ\n100\n220', 'R kΩ; 100; 220'],
  ['µF\n10\n22', 'µF; 10; 22'],
  ['n\n10\n22', 'n; 10; 22'],
  ['t/s\tx [m]\n1\t2\n3\t4', 't/s, x [m]; 1, 2; 3, 4'],
  ['x\n1\n2', '1; 2'],
  ['x\n2', 'x; 2'],
  ['0;0\n4,5;3,2', '0, 0; 4,5, 3,2'],
  ['1; 2', '1; 2'],
  ['x + y = 5\n−x + y = 1\n', 'x + y = 5; −x + y = 1'],
  ['y = x^2\n= 4', 'y = x^2\n= 4'],
  ['1,\n2,\n3', '1,\n2,\n3'],
  ['x^2 +\n3x', 'x^2 +\n3x'],
  ['2x\n+ 3', '2x\n+ 3'],
  ['2x+3\n-x+1', '2x+3; -x+1'],
  ['x²\n−x²+4', 'x²; −x²+4'],
  ['y=x³−3x²\n−x+3', 'y=x³−3x²\n−x+3'],
  ['x²+y²−6x\n−4y=3', 'x²+y²−6x\n−4y=3'],
  ['x²−3x\n−2', 'x²−3x\n−2'],
  ['p\n-> q', 'p\n-> q'],
  ['(x\n) (\n2)', '(x\n) (\n2)'],
  ['x^2\r\n\r\nx + 1\n- 3\nsen(x)\n', 'x^2; x + 1\n- 3; sen(x)\n'],
  ['1\t\n2\t3', '1\t\n2\t3'],
  ['1\n\n2', '1; 2'],
  ['\\int_0^1\nx\\,dx', '\\int_0^1\nx\\,dx'],
])('%j is pasted as %j', (text, line) => expect(inOneLine(text)).toBe(line))

// With `hasNames` no heading is looked for, so the a above 1 and 2 stays an item.
test.each([
  ['rojo\n1\n2', 'rojo; 1; 2'],
  ['a\nb\nc', 'a; b; c'],
  ['a\n1\n2', 'a; 1; 2'],
  ['x < y\n1', 'x < y; 1'],
])('%j is pasted as %j where items may be names', (text, line) => expect(inOneLine(text, true)).toBe(line))
