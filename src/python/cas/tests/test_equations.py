import unittest

from asking import ask, titles

from tv_core import parse, steps_ending_in, sym, value_at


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
                ('x^3 - (1+2sqrt(2))x^2 + (2+2sqrt(2))x - 2 = 0', '{1, sqrt(2)}'),  # √2 counts twice
                ('x^3 - (2+pi)x^2 + (1+2pi)x - pi = 0', '{1, pi}'),
                ('2(x+1) = 2x + 2', 'x ∈ ℝ'),
                ('2x + 1 = 2x', '{}'),
                ('x^3 - 3x + 1 = 0', '{-1.87938524157, 0.347296355334, 1.53208888624}'),  # 2 cos 40°, 80° and 160°
            ]
        )

    def test_what_stands_inside_holds_only_in_its_cases(self):
        self.expect(
            [
                ('limit(((a*x+1)/(2*x-3))^x, x, oo) = e^2', '{2}'),
                ('limit((x^2+a*x+6)/(x-2), x, 2) = -1', '{-5}'),
                ('limit((x^2+a*x+6)/(x-2), x, 2) = 1', '{}'),
                ('limit((x^3+2)/x^a, x, oo) = 0', 'a > 3'),
                ('summation(a^n, n, 0, oo) = 1/3', '{}'),  # 1/(1 − a) is 1/3 at −2, where the series diverges
                ('2*summation(a^n, n, 0, oo) + a = 5', '{3 - sqrt(6)}'),
                ('summation(a^n, n, 0, oo) < 3', '-1 < a < 2/3'),
                ('integrate(1/x, x, 1, a) = 2', '{exp(2)}'),
                ('integrate(e^(-a*x), x, 0, oo) = 2', '{1/2}'),
                ('integrate(e^(-a*x), x, 0, oo) = -2', '{}'),
                ('integrate(abs(x-a), x, 0, 1) = 1', '{-1/2, 3/2}'),
            ],
            'a',
        )
        counted = [('summation(k, k, 1, n) = 55', '{10}'), ('summation(k, k, 1, n) = 54', '{}')]  # n is a whole number
        self.expect(counted, 'n')
        self.expect([('limit((x^2+a*x+b)/(x-1), x, 1) = 3', '{a = 1, b = -2}')], 'a, b')

    def test_a_decimal_comes_with_all_its_digits_for_what_goes_on_from_it(self):
        whole = '{-1.879385241571817, 0.3472963553338607, 1.532088886237956}'
        self.assertEqual(solve('x^3 - 3x + 1 = 0')['precise'], whole)
        self.assertNotIn('precise', solve('x^2 = 9/4'))
        # A value inside a line goes on with them, too: the integral is 1.63186960841805.
        inside = ask('evaluate', '10^9*(integrate(exp(sin(x)), x, 0, 1) - 1.631869608)')
        self.assertEqual(inside['text'][:6], '0.4180')

    def test_a_line_that_goes_on_from_an_answer_is_solved_as_if_written_whole(self):
        for line, whole in (('(x^2 - 4)=0', 'x^2 - 4 = 0'), ('(2*x + 3)<7', '2x + 3 < 7')):
            found, expected = ask('evaluate', line, typed=True, mode='exact'), ask('solve', whole)
            self.assertEqual([found['text'], found['warnings']], [expected['text'], []])
        self.assertEqual(ask('evaluate', 'x', typed=True, mode='exact')['text'], 'x')

    def test_a_division_by_a_complex_number_or_a_root_is_shown(self):
        for typed, expected, line in [
            ('(1+i)z = 2', '{1 - i}', r'\frac{2 - 2 i}{2}'),
            ('(3-2i)z = 4+i', '{10/13 + 11*i/13}', r'\frac{10 + 11 i}{13}'),
            ('sqrt(2)*z = 3', '{3*sqrt(2)/2}', r'\frac{3 \sqrt{2}}{2}'),
        ]:
            with self.subTest(typed):
                answer = solve(typed, 'z', domain='complex')
                self.assertEqual(answer['text'], expected)
                despejar, worked, last = answer['steps']
                self.assertIn(r'z = \frac', despejar['latex'])
                self.assertIn(line, worked['latex'])
                self.assertEqual(last['latex'], answer['latex'])

    def test_false_solutions_are_discarded(self):
        self.expect(
            [
                ('x/(x-1) + 2/(x+1) = 2/(x^2-1)', '{-4}'),
                ('sqrt(x+7) = x - 5', '{9}'),
                ('sqrt(x+1) + sqrt(x-4) = 5', '{8}'),
                ('sqrt(x+1) + sqrt(x-2) = sqrt(2x+5)', '{1/2 + 3*sqrt(5)/2}'),
                ('sqrt(x-1) + sqrt(x+2) = sqrt(x+34) - sqrt(x+7)', '{2}'),
                ('sqrt(x+sqrt(x+11)) + sqrt(x-sqrt(x+11)) = 4', '{5}'),
                ('ln(x) + ln(x-3) = ln(10)', '{5}'),
                ('ln(x-3) = ln(2x-5)', '{}'),  # at x = 2 both sides would be ln(−1)
                ('abs(x-4) = 2x', '{4/3}'),
                ('x*ln(x) = 0', '{1}'),
                ('1/ln(x) = 0', '{}'),
                ('(x-1)(x+3)/(x-1) = 4', '{}'),  # only 1 would do, and there it is 0/0
                ('sqrt(x)^2 = -2', '{}'),
                ('x/x = 1', 'x != 0'),
                ('ln(x) - ln(x) = 0', 'x > 0'),
                ('log(x,x) = 1', '0 < x < 1 o x > 1'),
                ('x*log(x,x) = 1', '{}'),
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
                ('2*9^x = 3^x', '{-log(2)/log(3)}'),
                ('e^(x+1) - e^x = 3', '{log(3/(-1 + e))}'),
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
        self.assertEqual(solve('sin(n*x) = 0')['text'], '{pi*k/n}')  # n is taken: another letter counts

    def test_families_keep_only_the_members_that_hold(self):
        self.expect(
            [
                ('sin(x) = 1/2, 0 <= x <= 2pi', '{pi/6, 5*pi/6}'),
                ('cos(2x) = sin(x), 0 <= x < 2pi', '{pi/6, 5*pi/6, 3*pi/2}'),
                ('sin(x) = 0, 0 < x <= 2pi', '{pi, 2*pi}'),
                ('sin(x) = 1/2, cos(x) < 0', '{5*pi/6 + 2*pi*n}'),
                ('sin(x) = 0, cos(x) = 1', '{2*pi*n}'),
                ('sin(x)*sqrt(4-x^2) = 0', '{-2, 0, 2}'),
                ('sin(x)*ln(x) = 0', '{1, pi*n} con x > 0'),
                ('sin(x)/x = 0', '{pi*n} con x != 0'),
                ('sin(2x)/cos(x) = 0', '{pi*n}'),
                ('sqrt(1-cos(x)) = sin(x)', '{2*pi*n, pi/2 + 2*pi*n}'),
                ('tan(x)*cos(x) = 1', '{}'),
                # A search by numbers finds what stands on a closed end, too.
                ('sin(x)+cos(x)+sin(2x) = 1, 0 <= x <= 2pi', '{0, pi/2, 2*pi}'),
                ('sqrt(sin(x))+sin(x) = 2, 0 <= x <= pi/2', '{pi/2}'),
            ]
        )
        self.expect(
            [
                ('2cos(x)^2 - cos(x) = 1, 0 <= x <= 360', '{0, 120, 240, 360}'),
                ('abs(sin(x))+abs(cos(x)) = 1, 0 <= x <= 360', '{0, 90, 180, 270, 360}'),
            ],
            angle='deg',
        )

    def test_equations_that_hold_on_intervals(self):
        self.expect(
            [
                ('sqrt(x^2-2x+1) = x-1', 'x >= 1'),
                ('sqrt(x+3-4sqrt(x-1)) + sqrt(x+8-6sqrt(x-1)) = 1', '5 <= x <= 10'),
                ('abs(x^2-4) = 4-x^2', '-2 <= x <= 2'),
                ('ln(x^2) = 2ln(x)', 'x > 0'),
                ('abs(sin(x)) = sin(x)', '2*pi*n <= x <= pi + 2*pi*n'),
                ('tan(x) = sin(x)/cos(x)', 'x != pi/2 + pi*n'),
                ('floor(x) = 2', '2 <= x < 3'),
                ('floor(x)^2 = 4, -9 <= x <= 9', '-2 <= x < -1 o 2 <= x < 3'),
                ('abs(floor(x)) = 3, -9 <= x <= 9', '-3 <= x < -2 o 3 <= x < 4'),
                ('floor(x) + ceil(x) = 3, 0 <= x <= 9', '1 < x < 2'),
                ('floor(sin(x)) = 0, 0 <= x <= pi', '0 <= x < pi/2 o pi/2 < x <= pi'),
                ('abs((x+4)/(x+4)) = 1', 'x != -4'),
                ('e^(x^2-3) = e^(x^2-3)', 'x ∈ ℝ'),  # far out, both are too large to be compared
            ]
        )

    def test_odd_roots_are_real(self):
        self.expect(
            [
                ('(x+34)^(1/3) - (x-3)^(1/3) = 1', '{-61, 30}'),
                ('cbrt(2x-1) + cbrt(x-1) = 1', '{1}'),  # cubing adds 0
                ('x^(2/3) = 4', '{-8, 8}'),
                ('x^(1/2) + x^(1/3) = 12', '{64}'),
            ]
        )

    def test_the_search_finds_every_root_and_says_its_range(self):
        for typed, expected in [
            ('sqrt(x) = sin(x)', [0]),  # on the edge of the domain
            ('ln(x) = x/1000', [1.0010015026719, 9118.0064704]),  # −1000·W(−1/1000), both branches
            ('3^x + 4^x = 5^x', [2]),  # doubles underflow on the left and overflow on the right
            ('e^x = x + 1', [0]),  # touches
            ('e^x = x + 1.0001', [-0.0141755476728, 0.0141088807098]),
            ('ln(x) + x = -100', [3.720075976020836e-44]),
            ('e^x = x', []),
            ('Piecewise((x^2+x, x < 1), (3x-1, x > 1)) = 5', [-2.79128784747792, 2]),
            ('(x-2)^(x^2-4) = 1', [-2, 3]),  # far out, rounding hides even the size of the power
        ]:
            with self.subTest(typed):
                answer = solve(typed)
                found = [float(root) for root in answer['text'][1:-1].split(', ') if root]
                self.assertEqual(len(found), len(expected))
                for root, wanted in zip(found, expected):
                    self.assertAlmostEqual(root, wanted, delta=1e-9 * abs(wanted))
                self.assertIn('Se buscó', answer['warnings'][0])
        self.expect([('tan(x) = x, 0 < x < 10', '{4.49340945791, 7.72525183694}'), ('sqrt(x^2+1) = x', '{}')])
        self.assertIn('Hay más soluciones', solve('tan(x) = x')['warnings'][0])

    def test_a_derivative_exists_only_where_its_function_is_smooth(self):
        def with_f(op, body, typed):
            return ask(op, typed, defs=[{'name': 'f', 'params': ['x'], 'body': body}])

        for op, body, typed, expected in [
            ('solve', 'x^2 - 8ln(x)', "f'(x) = 0", '{2}'),
            ('dsolve', 'x^2 - 8ln(x)', "f'(x) = 0", '{2}'),  # a bare line with a prime is sent as one
            ('solve', 'x^2 - 8ln(x)', 'diff(f(x), x) = 0', '{2}'),
            ('evaluate', 'integrate(t^2, t, 0, x)', "f'(2)", '4'),
            ('solve', 'ln(x^2-4)', "f'(x) < 0", 'x < -2'),
            ('solve', 'abs(x^2-4)', "f'(x) = 0", '{0}'),
            ('solve', 'x*abs(x)', "f'(x) = 0", '{0}'),
            ('evaluate', 'x*abs(x)', "f'(0)", '0'),
            ('evaluate', 'cbrt(x)', "f'(-8)", '1/12'),
        ]:
            with self.subTest(body):
                self.assertEqual(with_f(op, body, typed)['text'], expected)
        for body, typed in [
            ('abs(x)', "f'(0)"),
            ('x*abs(x)', "f''(0)"),
            ('a*ln(x)', "f'(-2)"),
            ('1000x + abs(x)/10^6', "f'(0)"),
            ('cbrt(x)', "f'(0)"),
        ]:
            with self.subTest(body):
                self.assertIn('no existe', with_f('evaluate', body, typed)['error'])

    def test_solutions_with_letters_say_when_they_hold(self):
        for typed, text, warnings in [
            ('(m-1)*x = m^2-1', '{m + 1}', ['Vale si m ≠ 1.', 'Si m = 1, cualquier x es solución.']),
            ('x + a = x', '{}', ['No hay solución si a ≠ 0.', 'Si a = 0, cualquier x es solución.']),
            ('y = x^2', '{sqrt(y), -sqrt(y)}', ['Vale si y ≥ 0.']),
            ('sqrt(x) = a - 2', '{(a - 2)^2}', ['Vale si a ≥ 2.']),
            ('d = 1/(x + 1)^(1/4)', '{(1 - d^4)/d^4}', ['Vale si d > 0.']),
            ('x^2 + a^2 = 0', '{}', ['No hay solución si a ≠ 0.', 'Si a = 0, x = 0.']),
            ('a*x = b', '{b/a}', ['Vale si a ≠ 0.']),
            # Some values of the letter make it true of whole intervals.
            ('abs(x-m) = abs(x-3)', '{(m + 3)/2}', ['Vale si m ≠ 3.', 'Si m = 3, cualquier x es solución.']),
            ('sqrt(x+m) = sqrt(x+2)', '{}', ['No hay solución si m ≠ 2.', 'Si m = 2, se cumple con x ≥ −2.']),
            (
                'abs(x) = m*x',
                '{0}',
                ['Vale si m ≠ −1, m ≠ 1.', 'Si m = −1, se cumple con x ≤ 0.', 'Si m = 1, se cumple con x ≥ 0.'],
            ),
            ('2^(m*x) = 3^x', '{0}', ['Vale si m ≠ ln 3/ln 2.', 'Si m = ln 3/ln 2, cualquier x es solución.']),
            ('m*abs(x) = m*x', 'x >= 0', ['Vale si m ≠ 0.', 'Si m = 0, cualquier x es solución.']),
            (
                '(m+4)^x = m + 4',
                '{1}',
                ['Vale si m ≠ −4, m ≠ −3.', 'Si m = −4, se cumple con x > 0.', 'Si m = −3, cualquier x es solución.'],
            ),
            ('sqrt(x+a) = sqrt(x+b)', '{}', ['No hay solución si a ≠ b.']),
            ('ln(x) = ln(b*c)', '{b*c}', ['Vale si b·c > 0.']),
            ('(1+x/12)^12 = 1 + a', '{12*((a + 1)^(1/12) - 1), -12*((a + 1)^(1/12) + 1)}', ['Vale si a ≥ −1.']),
            ('a = b/(1+x)^3', '{(b/a)^(1/3) - 1}', ['Vale si a ≠ 0 y b ≠ 0.']),
            ('a = (x^2+1)^3', '{sqrt(a^(1/3) - 1), -sqrt(a^(1/3) - 1)}', ['Vale si a ≥ 1.']),
            ('1 + x = (1+a/12)^12', '{(a/12 + 1)^12 - 1}', []),
            # What an even root or an absolute value equals is not negative.
            (
                'v = w*sqrt(A^2 - x^2)',
                '{sqrt(A^2 - v^2/w^2), -sqrt(A^2 - v^2/w^2)}',
                ['Vale si A² − v²/w² ≥ 0, w ≠ 0 y v/w ≥ 0.'],
            ),
            ('u/v = sqrt(x/m)', '{m*u^2/v^2}', ['Vale si m ≠ 0, v ≠ 0 y u/v ≥ 0.']),
            ('u/v = sqrt(m/x)', '{m*v^2/u^2}', ['Vale si m ≠ 0 y u/v > 0.']),
            ('T = 2*pi*sqrt(x/g)', '{T^2*g/(4*pi^2)}', ['Vale si g ≠ 0 y T ≥ 0.']),
            ('f = 1/(2*pi*sqrt(L*x))', '{1/(4*pi^2*L*f^2)}', ['Vale si L ≠ 0 y f > 0.']),
            ('T = sqrt(x^3/k)', '{k^(1/3)*Abs(T)^(2/3)}', ['Vale si k ≠ 0 y T ≥ 0.']),
            ('sqrt(a + sqrt(x)) = b', '{(a - b^2)^2}', ['Vale si b ≥ 0 y −a + b² ≥ 0.']),
            ('a*abs(x) + c = d', '{-c/a + d/a, c/a - d/a}', ['Vale si a ≠ 0 y (−c + d)/a ≥ 0.']),
            # Of conditions that follow from each other the strongest, with the signs of Greek letters.
            ('x*sqrt(C*L) = I', '{I/sqrt(C*L)}', ['Vale si C·L > 0.']),
            ('x*I*abs(Sigma) = DeltaPhi', '{DeltaPhi/(I*Abs(Sigma))}', ['Vale si I ≠ 0 y Σ ≠ 0.']),
            ('x*R*I = 1', '{1/(I*R)}', ['Vale si I ≠ 0 y R ≠ 0.']),
            ('x*H*I = 1', '{1/(H*I)}', ['Vale si H ≠ 0 e I ≠ 0.']),
            # With b = 0 one of both is 0, and a/y solves it.
            (
                'y = a/x + b/x^2',
                '{(a + sqrt(a^2 + 4*b*y))/(2*y), (a - sqrt(a^2 + 4*b*y))/(2*y)}',
                ['Vale si y ≠ 0, a² + 4b·y ≥ 0 y x ≠ 0.'],
            ),
            (
                'sqrt(x+2a) = x - b',  # the first holds only where −1/4 ≤ 2a + b ≤ 0
                '{b - sqrt(8*a + 4*b + 1)/2 + 1/2, b + sqrt(8*a + 4*b + 1)/2 + 1/2}',
                [
                    'Vale si 8a + 4b + 1 ≥ 0.',
                    'Según los valores de las letras, alguna solución puede no valer: compruébala en la ecuación.',
                ],
            ),
            (
                'ln(x+a) = ln(b*x)',
                '{a/(b - 1)}',
                [
                    'Vale si b − 1 ≠ 0.',
                    'Según los valores de las letras, alguna solución puede no valer: compruébala en la ecuación.',
                ],
            ),
        ]:
            with self.subTest(typed):
                answer = solve(typed)
                self.assertEqual((answer['text'], answer['warnings']), (text, warnings))
        for typed, warning in [
            ('a*x^3 + b*x = c', 'Vale si a ≠ 0 y b ≠ 0.'),
            # Where a·b = 0 one of the three volumes is 0, by which the equation divides, and the others hold.
            ('(P + a/x^2)*(x - b) = T', 'Vale si P ≠ 0, P²·b² + 2·P·T·b − 3·P·a + T² ≠ 0 y x ≠ 0.'),
        ]:
            with self.subTest(typed):
                self.assertEqual(solve(typed)['warnings'][1], warning)
        for typed in ('floor(x) = m', 'a*x^2*sqrt(x+b) = c', '(x^5 + a*x + 1)*(x - 1) = 0'):
            with self.subTest(typed):
                self.assertIn('No encontré la forma', solve(typed)['error'])
        self.assertIn('si −1/4 ≤ a ≤ 0', solve('sqrt(x+a) = x')['warnings'][0])  # a root that few values of a allow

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
                ('w = 2x/3', '{3*w/2}'),
                ('x^2 - 2a*x + a^2 - b^2 = 0', '{a + b, a - b}'),
            ]
        )
        self.expect(
            [
                ('z^2 + 2z + 5 = 0', '{-1 + 2*i, -1 - 2*i}'),
                ('z^3 - (3+2i)z^2 + (1+5i)z + 2 - 2i = 0', '{2, 1 + i, i}'),
                ('z^3 - 4(1+i)z^2 + (8i-2)z + 12 = 0', '{2, 3 + 3*i, -1 + i}'),
                ('z^3 = 8i', '{sqrt(3) + i, -sqrt(3) + i, -2*i}'),
                ('z^3 = 1+i', '{2^(1/6)*exp(i*pi/12), 2^(1/6)*exp(3*i*pi/4), 2^(1/6)*exp(-7*i*pi/12)}'),
                ('e^z = -1', '{i*pi + 2*i*pi*n}'),
                ('cos(2z) = 3', '{acos(3)/2 + pi*n, -acos(3)/2 + pi*n}'),
                ('sin(z) = i', '{i*log(1 + sqrt(2)) + 2*pi*n, pi - i*log(1 + sqrt(2)) + 2*pi*n}'),
            ],
            'z',
            domain='complex',
        )

    def test_who_asks_for_the_parts_of_a_number_means_a_complex_one(self):
        for typed, expected in [
            ('conj(z) = 2 - i', '{2 + i}'),
            ('z^2 = conj(z)', '{-1/2 + sqrt(3)*i/2, -1/2 - sqrt(3)*i/2, 0, 1}'),
            ('abs(z) = 5, re(z) = 3', '{3 + 4*i, 3 - 4*i}'),
            ('arg(z) = pi/4, abs(z) = 2', '{sqrt(2) + sqrt(2)*i}'),
            ('abs(z-i) = abs(z+i), z + conj(z) = 4', '{2}'),
            ('abs(z-2) = abs(z+2i), abs(z) = 2', '{-sqrt(2) + sqrt(2)*i, sqrt(2) - sqrt(2)*i}'),
            ('ln(abs(z)) = 0, re(z) = 1/2', '{1/2 + sqrt(3)*i/2, 1/2 - sqrt(3)*i/2}'),
            ('re(z) - re(z) = 0', 'z ∈ ℂ'),
            ('conj(conj(z)) = z', 'z ∈ ℂ'),
            ('z + conj(w) = 3, conj(z) - w = i', '{z = 3/2 - i/2, w = 3/2 - i/2}'),
            ('im(2+3i) = 3', 'True'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('solve', typed)['text'], expected)
        for typed, expected in [
            ('abs(z) = 0', '{0}'),
            ('abs(z) = -1', '{}'),
            ('abs(z+1) = z + 2(1+i)', '{1/2 - 2*i}'),
            ('abs(z-1) + abs(z+1) = 1', '{}'),  # the foci are farther apart
            ('z*conj(z) = abs(z)^2', 'z ∈ ℂ'),
        ]:
            with self.subTest(typed):
                self.assertEqual(solve(typed, 'z', domain='complex')['text'], expected)
        for typed in ('im(z) = 1', 'z/conj(z) = 1', 'abs(z) + z = 0, im(z) = 0', 'arg(z) = pi/3'):
            self.assertIn('es una curva', ask('solve', typed)['error'], typed)
        for typed in ('ln(abs(z)) = 0', 'abs(e^z) = 1'):
            self.assertIn('es una curva', ask('solve', typed, var='z', domain='complex')['error'], typed)
        answer = solve('abs(z)^2 + z = x', 'z', domain='complex')
        self.assertEqual(answer['text'], '{(sqrt(4*x + 1) - 1)/2, (-sqrt(4*x + 1) - 1)/2}')
        self.assertEqual(answer['warnings'], ['Se supone que x es un número real.', 'Vale si 4x + 1 ≥ 0.'])
        # Only negative numbers do not solve it, whose two arguments are π.
        self.assertIn('infinitos puntos', ask('solve', 'arg(z) + arg(conj(z)) = 0')['error'])

    def test_other_unknowns(self):
        self.assertEqual(solve('V^2-4', 'V')['text'], '{-2, 2}')
        self.assertEqual(ask('solve', 'T^2 = 4*pi^2*l/g', var='g')['text'], '{4*pi^2*l/T^2}')
        self.assertEqual(solve('x + y = 4', 'y')['text'], '{4 - x}')
        self.assertIn('no aparece', solve('y = 3')['error'])
        self.assertIn('no es una variable', solve('x = 3', '2')['error'])

    def test_a_letter_that_an_equation_gives_a_value_is_an_unknown(self):
        self.assertEqual(ask('solve', 'a = 3, y = a^x')['text'], '{x = log(y)/log(3), a = 3}')
        self.assertEqual(ask('solve', 'y = a*x + b, a = 2, b = 1')['text'], '{x = (y - 1)/2, a = 2, b = 1}')

    def test_what_is_asked_for_may_have_a_value_already(self):
        stored = {'a': '2', 'h': '5', 't': '5', 'x': '7', 'y': '5', 'vf': '9', 'vo': '3'}
        defs = [{'name': name, 'params': [], 'body': body} for name, body in stored.items()]
        for typed, expected in [
            ('t^2 = 4', '{-2, 2}'),
            ('a*t = 6', '{3}'),
            ('vf = vo + a*t', '{3}'),
            ('h(t + 1) = 10', '{1}'),
            ('x + b = 9', '{2}'),
            ('x + y = 3, x - y = 1', '{x = 2, y = 1}'),
            ('a*x + z = 8, x - z = 1', '{x = 3, z = 2}'),
            ('x > t, x < 9', '5 < x < 9'),
            ('1/(x - 7) = 2', '{15/2}'),
        ]:
            self.assertEqual(ask('solve', typed, defs=defs)['text'], expected, typed)
        for typed, unknown, expected in [('h(x + 1) = 10', 'h', '{10/(x + 1)}'), ('2*Ci = 10', 'Ci', '{5}')]:
            held = [{'name': unknown, 'params': [], 'body': '3'}]
            self.assertEqual(ask('solve', typed, var=unknown, defs=held)['text'], expected, typed)
        formula = [{'name': 'y', 'params': [], 'body': 'x^2 - 4'}]
        self.assertEqual(ask('solve', 'x + y = 3, x - y = 1', defs=formula)['text'], '{x = 2, y = 1}')

    def test_an_equation_that_is_judged_says_with_which_values(self):
        defs = [{'name': name, 'params': [], 'body': body} for name, body in {'x': '7', 'a': '3', 'A': '[[1, 2]]'}.items()]
        for typed, text, said in [
            ('x^2 = 4', 'False', ['Con x = 7.']),
            ('a = 3', 'True', ['Con a = 3.']),
            ('2 + 2 = 5', 'False', []),
            ('(1 + i)*(1 - i) = 2', 'True', []),
            ('1210 = 1000*(1 + i)^2', 'False', ['«i» es la unidad imaginaria.']),
            ('A = A', 'True', []),
        ]:
            answer = ask('evaluate', typed, defs=defs)
            self.assertEqual((answer['text'], answer['warnings']), (text, said))
        self.assertIn('con matrices', ask('solve', 'A*t = [5, 11, 2]', defs=defs)['error'])
        self.assertIn('con matrices', ask('solve', 'A*X = [5, 11, 2]', var='X', defs=defs)['error'])

    def test_steps_of_a_radical_equation(self):
        answer = solve('sqrt(x+7) = x - 5')
        self.assertEqual(
            titles(answer), ['Elevar al cuadrado', 'Ordenar', 'Factorizar', 'Comprobar', 'Descartar x = 2']
        )
        self.assertIn(r'\sqrt{9} = 3 \ne -3', answer['steps'][3]['latex'])

    def test_a_step_of_newtons_method_has_one_sign(self):
        for typed, expected in [
            ('cos(x^2) = 1', r'x_{n} + \frac{\cos\left(x_{n}^{2}\right) - 1}{2 x_{n} \sin\left(x_{n}^{2}\right)}'),
            ('x^5 = x + 1', r'x_{n} - \frac{x_{n}^{5} - x_{n} - 1}{5 x_{n}^{4} - 1}'),
        ]:
            with self.subTest(typed):
                answer = solve(typed)
                newton = answer['steps'][titles(answer).index('Método de Newton')]
                self.assertEqual(newton['latex'], 'x_{n+1} = ' + expected)

    def test_steps_of_a_logarithm_with_an_unknown_base(self):
        for typed, power, last in [
            ('log(16,x) = 2', 'x^{2} = 16', 'No cumple x > 0, x ≠ 1.'),
            ('log(4,x-1) = 2', r'\left(x - 1\right)^{2} = 4', 'No cumple x > 1, x ≠ 2.'),
        ]:
            with self.subTest(typed):
                steps = solve(typed)['steps']
                self.assertEqual((steps[1]['latex'], steps[-1]['why']), (power, last))
        self.expect([('log(5,x-1) = 3', '{1 + 5^(1/3)}'), ('log(50,x) = 3.14159', '{50^(100000/314159)}')])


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
            ('sqrt(x^2-6x+9)', 'Abs(x - 3)'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('radicals', typed, sub='simplify')['text'], expected)

    def test_perfect_powers_leave_their_roots(self):
        for typed, expected in [
            ('sqrt(x^2-6x+9)', 'Abs(x - 3)'),
            ('sqrt(2x^2-4x+2)', 'sqrt(2)*Abs(x - 1)'),
            ('sqrt(x^4+2x^2+1)', 'x^2 + 1'),
            ('cbrt(x^3+3x^2+3x+1)', 'x + 1'),
            ('sqrt(x^3-x^2)', 'sqrt(x^3 - x^2)'),  # |x|·√(x − 1) would have no value at 0
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('simplify', typed)['text'], expected)
        self.assertEqual(ask('simplify', 'sqrt(50x^3*y^2)')['latex'], r'5 \left|x y\right| \sqrt{2 x}')

    def test_an_angle_is_simplified_in_any_unit(self):
        for typed, expected in [
            ('(1-cos(2x))/sin(2x)', 'tan(x)'),
            ('x*sin(4x)/(1+cos(4x))', 'x*tan(2*x)'),
            ('asin(x)+acos(x)', 'acos(x) + asin(x)'),
        ]:
            for unit in 'rad', 'deg', 'grad':
                with self.subTest(typed, unit=unit):
                    self.assertEqual(ask('simplify', typed, angle=unit)['text'], expected)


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
            ('a(n+1)/a(n) = 2, a(0)=3', [3, 6, 12, 24]),
        ]:
            with self.subTest(typed):
                answer = ask('discrete', typed, sub='recurrence')
                formula = parse(answer['text'])
                for at, term in enumerate(terms):
                    self.assertAlmostEqual(value_at(formula.subs(n, at), {}), term, 8)
                self.assertEqual(answer['warnings'], [])
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])

    def test_quotients_of_terms(self):
        for typed, expected in [
            ('a(n)/a(n-1) = 3', '3^n*C_1'),
            ('a(n+1)/a(n) = n', 'C*factorial(n - 1)'),
            ('a(n+1)/a(n) = 2, a(0)=0', 'se divide entre 0'),
            ('a(n+1) = a(n)/n, a(0)=1', 'se divide entre 0'),
            ('a(n+2)/a(n+1) = 1 - a(n)/a(n+1), a(0)=0, a(1)=0', 'se divide entre 0'),
            ('a(n+1) = 1/a(n)', 'recurrencias lineales'),
            ('a(n+1)/a(n) = n^2 + 1', 'No encontré una fórmula'),
            ('a(1) = 1, a(n+1) = 2*a(n)', '2^(n - 1)'),
            ('T(n) = 2*T(n/2) + n', 'Los índices deben ser como n'),
            ('c(k+1) - c(k) = c', 'usa otra letra'),
            ('S(n) = S(n-1) + a(n)', '«a» no está definida'),
        ]:
            with self.subTest(typed):
                answer = ask('discrete', typed, sub='recurrence')
                self.assertIn(expected, answer.get('text') or answer['error'])
        self.assertIn(r'\left(n\right)a_{n - 1}', ask('discrete', 'a(n) = n*a(n-1)', sub='recurrence')['inputLatex'])

    def test_generating_functions(self):
        for typed, expected in [
            ('2^n', '1/(1 - 2*x)'),
            ('3^k', '1/(1 - 3*x)'),
            ('1/factorial(n)', 'exp(x)'),
            ('a(n) = a(n-1) + a(n-2), a(0)=0, a(1)=1', 'x/(-x^2 - x + 1)'),
            ('1/(1-2x)^2', '2^n*(n + 1)'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('discrete', typed, sub='genfunc')['text'], expected)


if __name__ == '__main__':
    unittest.main()
