import unittest

from asking import ask, titles

from tv_core import parse, split_top, steps_ending_in, sym, value_at


def solve(expr, var='x', **fields):
    return ask('solve', expr, var=var, **fields)


class Equations(unittest.TestCase):
    def expect(self, cases, var='x', **fields):
        """Each case: (equation, its solutions as a set). No answer may carry a warning, and the last step is the answer."""
        for typed, expected in cases:
            with self.subTest(typed):
                answer = solve(typed, var, **fields)
                self.assertEqual(answer['text'], expected)
                self.assertEqual(answer['warnings'], [])
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])

    def test_polynomials(self):
        self.expect(
            [
                ('3(x-2) = x/2 + 4', '{4}'),
                ('2x^2 - 3x - 2 = 0', '{-1/2, 2}'),
                ('x^2 + 2x + 5 = 0', '{}'),
                ('x^2 - 2x = 1', '{1 - sqrt(2), 1 + sqrt(2)}'),
                ('x^3 - 4x^2 + x + 6 = 0', '{-1, 2, 3}'),
                ('x^4 - 5x^2 + 4 = 0', '{-2, -1, 1, 2}'),
                ('x^3 = -8', '{-2}'),
                ('2(x+1) = 2x + 2', 'x ∈ ℝ'),
                ('2x + 1 = 2x', '{}'),
                ('x^3 - 3x + 1 = 0', '{-1.87938524157, 0.347296355334, 1.53208888624}'),  # 2 cos 40°, 80° and 160°
            ]
        )

    def test_false_solutions_are_discarded(self):
        self.expect(
            [
                ('x/(x-1) + 2/(x+1) = 2/(x^2-1)', '{-4}'),
                ('sqrt(x+7) = x - 5', '{9}'),
                ('sqrt(x+1) + sqrt(x-4) = 5', '{8}'),
                ('ln(x) + ln(x-3) = ln(10)', '{5}'),
                ('ln(x-3) = ln(2x-5)', '{}'),  # at x = 2 both sides would be ln(−1)
                ('abs(x-4) = 2x', '{4/3}'),
                ('x*ln(x) = 0', '{1}'),
                ('(x-1)(x+3)/(x-1) = 4', '{}'),  # only 1 would do, and there it is 0/0
                ('sqrt(x)^2 = -2', '{}'),
                ('x/x = 1', 'x != 0'),
                ('ln(x) - ln(x) = 0', 'x > 0'),
                ('tan(x) = -2*cot(2x)', '{}'),  # only 90° would do, where neither side exists
            ]
        )

    def test_functions_of_the_unknown(self):
        self.expect(
            [
                ('4^x - 3*2^x - 4 = 0', '{2}'),
                ('9^x - 2*6^x + 4^x = 0', '{0}'),
                ('e^(2x) - 6e^x + 5 = 0', '{0, log(5)}'),
                ('2^x = 5', '{log(5)/log(2)}'),
                ('log(x,2) + log(x,4) = 3', '{4}'),
                ('x^(2/3) - x^(1/3) - 2 = 0', '{-1, 8}'),
                ('x*e^x = 2e^x', '{2}'),
                ('cosh(x) = 1', '{0}'),
                ('abs(x-1) + abs(x+2) = 5', '{-3, 2}'),
                ('abs(x+6) + abs(x+5) = 1', '-6 <= x <= -5'),
                ('abs(x-2) = 2-x', 'x <= 2'),
            ]
        )

    def test_trigonometric_equations_have_infinitely_many_solutions(self):
        self.expect(
            [
                ('2*sin(2x) = 1', '{pi/12 + pi*n, 5*pi/12 + pi*n}'),
                ('cos(x) = 2', '{}'),
                ('sin(x)^2 = 1/4', '{pi/6 + pi*n, -pi/6 + pi*n}'),
                ('sin(2x) = sin(x)', '{2*pi*n, pi/3 + 2*pi*n/3}'),
                ('sin(x) + cos(x) = 1', '{2*pi*n, pi/2 + 2*pi*n}'),
                ('tan(x) = 2sin(x)', '{pi/3 + 2*pi*n, -pi/3 + 2*pi*n, pi*n}'),
            ]
        )
        self.assertIn(r'n\in\mathbb{Z}', solve('tan(x) = 1')['latex'])
        self.expect([('sin(x) = 1/2', '{30 + 360*n, 150 + 360*n}')], angle='deg')
        self.expect([('tan(x) = 1', '{50 + 200*n}')], angle='grad')
        self.expect([('sin(n*x) = 0', '{pi*k/n}')])  # n is taken: another letter counts

    def test_no_formula(self):
        for typed, root in [
            ('cos(x) = x', 0.7390851332151607),
            ('x*e^x = 1', 0.5671432904097838),
            ('sin(x) = x', 0),
        ]:  # Dottie's number, Ω
            answer = solve(typed)
            self.assertAlmostEqual(float(answer['text'][1:-1]), root, 10)
            self.assertEqual(titles(answer)[0], 'Sin fórmula exacta')

    def test_letters_and_complex_numbers(self):
        self.expect(
            [
                ('y = x^2', '{sqrt(y), -sqrt(y)}'),
                ('w = 2x/3', '{3*w/2}'),
                ('x^2 - 2a*x + a^2 - b^2 = 0', '{a + b, a - b}'),
            ]
        )
        self.expect(
            [
                ('z^2 + 2z + 5 = 0', '{-1 + 2*I, -1 - 2*I}'),
                ('z^3 = 8i', '{sqrt(3) + I, -sqrt(3) + I, -2*I}'),
                ('e^z = -1', '{I*pi + 2*I*pi*n}'),
            ],
            'z',
            domain='complex',
        )

    def test_other_unknowns(self):
        self.assertEqual(solve('V^2-4', 'V')['text'], '{-2, 2}')
        self.assertEqual(ask('solve', 'T^2 = 4*pi^2*l/g', var='g')['text'], '{4*pi^2*l/T^2}')
        self.assertIn('no aparece', solve('y = 3')['error'])
        self.assertIn('no es una variable', solve('x = 3', '2')['error'])

    def test_steps_of_a_radical_equation(self):
        answer = solve('sqrt(x+7) = x - 5')
        self.assertEqual(
            titles(answer), ['Elevar al cuadrado', 'Ordenar', 'Factorizar', 'Comprobar', 'Descartar x = 2']
        )
        self.assertIn(r'\sqrt{9} = 3 \ne -3', answer['steps'][3]['latex'])


class Inequalities(unittest.TestCase):
    def test_regions(self):
        for typed, expected in [
            ('(x+1)/(x-2) >= 2', '2 < x <= 5'),
            ('-2x + 3 <= 7', 'x >= -2'),
            ('x^2 - 5x + 6 > 0', 'x < 2 o x > 3'),
            ('x^2 + 1 < 0', '{}'),
            ('(x-1)^2 > 0', 'x != 1'),
            ('(x-1)^2 <= 0', 'x = 1'),
            ('abs(2x+1) >= 5', 'x <= -3 o x >= 2'),
            ('ln(x) < 1', '0 < x < E'),
            ('sqrt(x)^2 < 4', '0 <= x < 4'),
            ('(x-1)(x+1)/(x-1) > 0', '-1 < x < 1 o x > 1'),
            ('sin(x) > 1/2', 'pi/6 + 2*pi*n < x < 5*pi/6 + 2*pi*n'),
            ('-3 < 2x + 1 <= 7', '-2 < x <= 3'),
            ('x > 2, x^2 < 16', '2 < x < 4'),
            ('x^2 = 4, x > 0', '{2}'),
        ]:
            with self.subTest(typed):
                answer = solve(typed)
                self.assertEqual(answer['text'], expected)
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])
        self.assertIn('signo de a', solve('a*x > 3')['error'])


class Systems(unittest.TestCase):
    def test_linear_and_not(self):
        for typed, expected in [
            ('2x + 3y = 7, x - y = 1', '{x = 2, y = 1}'),
            ('3x + 2y = 12, 5x - 3y = 1', '{x = 2, y = 3}'),
            ('x + y + z = 6, 2x - y + z = 3, x + 2y - z = 2', '{x = 1, y = 2, z = 3}'),
            ('x + y = 2, 2x + 2y = 5', '{}'),
            ('x + y = 2, 2x + 2y = 4', '{x = 2 - y}'),
            ('x^2 + y^2 = 25, x + y = 7', '{(x = 3, y = 4), (x = 4, y = 3)}'),
            ('2^x = 8, x + y = 5', '{x = 3, y = 2}'),
        ]:
            with self.subTest(typed):
                answer = ask('solve', typed)
                self.assertEqual(answer['text'], expected)
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])

    def test_every_solution_fulfils_every_equation(self):
        for typed, count in [
            ('x^2 + x*y = 10, y^2 + x*y = 15', 2),
            ('x^2 + y^2 = 5, x*y = 2', 4),
            ('x^2 - y^2 = 7, x^2 + y^2 = 25', 4),
            ('y = x^2 - 3, x*y = 2', 2),
        ]:
            with self.subTest(typed):
                found = split_top(ask('solve', typed)['text'][1:-1])
                self.assertEqual(len(found), count)
                for solution in found:
                    values = {
                        sym(name.strip()): value_at(parse(value), {})
                        for name, value in (part.split('=') for part in split_top(solution[1:-1]))
                    }
                    for equation in map(parse, split_top(typed)):
                        self.assertAlmostEqual(value_at(equation.lhs - equation.rhs, values), 0, 9)


class Radicals(unittest.TestCase):
    def test_rationalizing(self):
        for side, typed, expected in [
            ('den', '1/sqrt(2)', 'sqrt(2)/2'),
            ('den', '5/root(4,3)', '5*2^(1/3)/2'),
            ('den', '2/(sqrt(3)-1)', '1 + sqrt(3)'),
            ('den', '1/(cbrt(3)-cbrt(2))', '2^(2/3) + 6^(1/3) + 3^(2/3)'),
            ('den', '1/(1+sqrt(2)+sqrt(3))', '(-sqrt(6) + sqrt(2) + 2)/4'),
            ('den', '1/sqrt(x)', 'sqrt(x)/x'),
            ('num', '(sqrt(x+4)-2)/x', '1/(sqrt(x + 4) + 2)'),
        ]:
            with self.subTest(typed):
                answer = ask('radicals', typed, sub='rationalize', side=side)
                self.assertEqual((answer['text'], answer['warnings']), (expected, []))
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))

    def test_simplifying(self):
        for typed, expected in [
            ('sqrt(12)+sqrt(27)', '5*sqrt(3)'),
            ('root(54,3)', '3*2^(1/3)'),
            ('sqrt(5+2*sqrt(6))', 'sqrt(2) + sqrt(3)'),
            ('sqrt(x^2)', 'Abs(x)'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('radicals', typed, sub='simplify')['text'], expected)


class Recurrences(unittest.TestCase):
    def test_closed_forms_give_the_terms(self):
        n = sym('n')
        for typed, terms in [
            ('a(n) = a(n-1) + a(n-2), a(0)=0, a(1)=1', [0, 1, 1, 2, 3, 5, 8, 13, 21]),
            ('a(n) = 5a(n-1) - 6a(n-2), a(0)=1, a(1)=4', [1, 4, 14, 46, 146]),
            ('a(n) = 2a(n-1) + 2^n, a(0)=1', [1, 4, 12, 32, 80]),
            ('a_n = a_(n-1) + n, a_0 = 0', [0, 1, 3, 6, 10]),
            ('a(n+2) + a(n) = 0, a(0)=1, a(1)=0', [1, 0, -1, 0, 1]),
            ('a(n) = n*a(n-1), a(0)=1', [1, 1, 2, 6, 24, 120]),
        ]:
            with self.subTest(typed):
                answer = ask('discrete', typed, sub='recurrence')
                formula = parse(answer['text'])
                for at, term in enumerate(terms):
                    self.assertAlmostEqual(value_at(formula.subs(n, at), {}), term, 8)
                self.assertEqual(answer['warnings'], [])
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])

    def test_generating_functions(self):
        for typed, expected in [
            ('2^n', '1/(1 - 2*x)'),
            ('1/factorial(n)', 'exp(x)'),
            ('a(n) = a(n-1) + a(n-2), a(0)=0, a(1)=1', 'x/(-x^2 - x + 1)'),
            ('1/(1-2x)^2', '2^n*(n + 1)'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('discrete', typed, sub='genfunc')['text'], expected)


if __name__ == '__main__':
    unittest.main()
