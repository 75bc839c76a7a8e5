import unittest

from asking import ask, titles

from tv_core import parse, same_value, steps_ending_in, sym


def right_sides(answer):
    """What y equals in each of the answer's solutions."""
    return [parse(part.split(' = ')[1]) for part in answer['text'].split(' o ')]


class DifferentialEquations(unittest.TestCase):
    # Each: (equation, general solution as in a textbook, technique).
    SOLVED = [
        ("y' = 2x*y", 'C*exp(x^2)', 'Variables separables'),
        ("y' = y*(1-y)", '1/(1+C*exp(-x))', 'Variables separables'),
        ("y' = y/(x^2-9)", 'C*abs((x-3)/(x+3))^(1/6)', 'Variables separables'),
        ("y'' - 5y' - 4y = 0", 'C_1*exp((5+sqrt(41))*x/2)+C_2*exp((5-sqrt(41))*x/2)', 'Lineal con coeficientes constantes'),
        ("y' = 2-y", '2+C*exp(-x)', 'Variables separables'),
        ('dy/dx = e^(x+y)', '-log(C-exp(x))', 'Variables separables'),
        ("y' + y/x = 3x", 'x^2+C/x', 'Lineal de primer orden'),
        ("x*y' + y = sin(x)", '(C-cos(x))/x', 'Lineal de primer orden'),
        ("y' + y = x*y^2", '1/(x+1+C*exp(x))', 'Ecuación de Bernoulli'),
        ("y' = (2x+y+1)^2", 'sqrt(2)*tan(sqrt(2)*x+C)-2x-1', 'Cambio de variable'),
        ("y' = y/x + y^2/x^2", 'x/(C-log(abs(x)))', 'Ecuación homogénea'),
        ("y' = (x+y)^2", 'tan(x+C)-x', 'Cambio de variable'),
        ("y'*cos(x) + y*sin(x) = 1", 'C*cos(x)+sin(x)', 'Lineal de primer orden'),
        ("y'' + 2y' + 5y = 0", 'exp(-x)*(C_1*cos(2x)+C_2*sin(2x))', 'Lineal con coeficientes constantes'),
        ("y'' + 2y' + y = 0", '(C_1+C_2*x)*exp(-x)', 'Lineal con coeficientes constantes'),
        ("y'' - y = x^2", 'C_1*exp(x)+C_2*exp(-x)-x^2-2', 'Lineal con coeficientes constantes'),
        (
            "y'' + y = 1/cos(x)",
            'C_1*cos(x)+C_2*sin(x)+x*sin(x)+cos(x)*log(abs(cos(x)))',
            'Lineal con coeficientes constantes',
        ),
        ("x^2*y'' - 2y = x", 'C_1*x^2+C_2/x-x/2', 'Ecuación de Euler'),
        ("y'' = 6x", 'C_1*x+C_2+x^3', 'Integración directa'),
    ]

    def test_a_root_holds_on_one_branch(self):
        for typed, is_told in [
            ("y' = sqrt(y), y(0)=1", True),
            ("h' = -0.01*sqrt(h), h(0)=4", True),  # from x = 400 on
            ("h' = -k*sqrt(h), h(0)=4", True),
            ("y' = x*sqrt(y)", True),
            ("y' = x*sqrt(y), y(0)=1", False),
        ]:
            with self.subTest(typed):
                self.assertEqual('mismo signo' in ' '.join(ask('dsolve', typed)['warnings']), is_told)

    def test_steps_and_impulses(self):
        for forcing, at_two in [('u(t-1)', '1-exp(-1)'), ('delta(t-1)', 'exp(-1)'), ('delta(t)', 'exp(-2)')]:
            with self.subTest(forcing):
                solution = parse(ask('dsolve', f"y' + y = {forcing}, y(0)=0")['text'].split(' = ')[-1])
                self.assertTrue(same_value(solution.subs(sym('t'), 2), parse(at_two)), solution)

    def test_h_of_the_unknown_is_a_product(self):
        for typed in ["x' = H(1-x), x(0)=0", 'dx/dt = H(1-x), x(0)=0']:
            with self.subTest(typed):
                solution = parse(ask('dsolve', typed)['text'].split(' = ')[-1])
                self.assertTrue(same_value(solution, parse('1-exp(-H*t)')), solution)

    def test_general_solutions(self):
        for typed, expected, technique in self.SOLVED:
            with self.subTest(typed):
                answer = ask('dsolve', typed)
                self.assertTrue(same_value(right_sides(answer)[0], parse(expected)), answer['text'])
                self.assertEqual((answer['technique'], answer['warnings']), (technique, []))
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))

    def test_implicit_solutions(self):
        for typed, expected in [
            ('(2x*y+3)dx + (x^2-2y)dy = 0', 'x^2*y + 3*x - y^2 = C'),
            ("y' = (x^2+y^2)/(x*y)", 'y^2 = x^2*(C + 2*log(Abs(x)))'),
            ('(x^2+y^2)dx - 2x*y dy = 0', 'x^2 - y^2 = C*x'),
            ("(1+y^2) = x*y*y'", 'y^2 + 1 = C*x^2'),
            ('(3x^2+y)dx + (x^2*y-x)dy = 0', '3*x + y^2/2 - y/x = C'),
            ("y' = -x/y", 'y^2 = C - x^2'),
            ("y' = -(2x*y+1)/(x^2+2y)", 'x^2*y + x + y^2 = C'),
            ("y' = (2x-y+1)/(x+y-4)", '-2*(x - 1)^2 + 2*(x - 1)*(y - 3) + (y - 3)^2 = C'),
            ("y' = 1/(x+y)", 'y - log(Abs(x + y + 1)) = C o y = -x - 1'),
            ("y' + y = e^x*y^3", 'y^2 = 1/(C*exp(2*x) + 2*exp(x)) o y = 0'),
            ("y' = x*y^5", 'y^4 = 1/(C - 2*x^2) o y = 0'),
            ("y' = tan(x+y)^2", '-x/2 + y/2 + sin(2*x + 2*y)/4 = C'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('dsolve', typed)['text'], expected)

    def test_a_root_of_squares_changes_the_formula_at_0(self):
        for typed, on_the_curve, warning in [
            ("x*y' = y + sqrt(x^2+y^2), y(1) = 0", (2, 1.5), 'Vale para x > 0.'),
            ("x*y' = y + sqrt(x^2+y^2), y(-1) = 0", (-2, 1.5), 'Vale para x < 0.'),  # y = (x² − 1)/2
        ]:
            with self.subTest(typed):
                answer = ask('dsolve', typed)
                left, right = (parse(side).subs(dict(zip(map(sym, 'xy'), on_the_curve))) for side in answer['text'].split(' = '))
                self.assertAlmostEqual(float(left), float(right))
                self.assertEqual(answer['warnings'], [warning])

    def test_a_root_that_grows_again_ends_the_solution(self):
        for typed, expected in [
            ("x*y' = y + sqrt(x^2-y^2), y(1) = 0", 'x*sin(log(abs(x)))'),  # only while cos(ln x) > 0
            ("x*y' = y + sqrt(x^2-y^2), y(1) = 1/2", 'x*sin(log(abs(x))+pi/6)'),
        ]:
            with self.subTest(typed):
                answer = ask('dsolve', typed)
                self.assertTrue(same_value(right_sides(answer)[0], parse(expected)), answer['text'])
                self.assertEqual(answer['warnings'], ['Vale cerca de x = 1, pero no para todo x.'])

    def test_a_particular_solution_goes_on_where_its_equation_does(self):
        # Heights from a numerical integration.
        for typed, at, height in [
            ("y' = 1/(2+cos(x)), y(0) = 0", 4, 2.587755),
            ("y' = 1/(2+cos(x)), y(pi) = 0", 4, 0.773956),
            ("y' = 1/(3+2*sin(x)+cos(x)), y(0) = 0", 4, 1.486313),
            ("y' + y*sin(x)/(2+cos(x)) = 1, y(0) = 0", 4, 3.484041),
            ("y' = y*2/(3+cos(2*x)), y(0) = 1", 2, 4.558067),
            ("y' = 1 + sin(y)^2, y(0) = 0", 2, 2.916497),
            ("y' = sin(x-y), y(0) = 0", -4, 0.068888),
            ("(2+cos(x))*y'' - sin(x)*y' = 0, y(0) = 0, y(2*pi) = 1", 4, 0.713352),
        ]:
            with self.subTest(typed):
                answer = ask('dsolve', typed)
                self.assertAlmostEqual(float(right_sides(answer)[0].subs(sym('x'), at)), height, 5)
                self.assertEqual(answer['warnings'], [])
        twice = ask('dsolve', "y'' = 1/(2+cos(x)), y(0) = 2, y'(0) = 0")['text']
        self.assertNotIn('tan(s/2)', twice)
        self.assertLess(len(ask('dsolve', "y'' - y' + 2y = e^x, y(1) = 1, y'(1) = 1")['text']), 400)

    def test_corners_of_the_equation(self):
        # Heights from a numerical integration.
        for typed, at, height in [
            ("y' = abs(x)+y, y(-2) = 3", 1, 83.778711),
            ("y' = abs(x)+y, y(2) = 3", -1, -0.437036),
            ("y'' + y = abs(x), y(0) = 1, y'(0) = 0", -3, 1.868887),
            ("y'' + y = abs(x), y(0) = 1, y'(0) = 0", 3, 1.868887),
            ("y' = min(x,2)-2y, y(0) = 1", 4, 0.995840),
            ("y' = abs(y)+2, y(0) = -1", -3, -58.256611),
            ("y' = abs(y), y(0) = -2", 1, -0.735759),
            ("y'' = -5abs(y), y(pi) = -1, y(4) = 0", 3.5, -0.409547),
            ("y' = abs(y)+x, y(0) = 1", 1, 3.436564),
        ]:
            with self.subTest(typed):
                self.assertAlmostEqual(float(right_sides(ask('dsolve', typed))[0].subs(sym('x'), at)), height, 5)
        self.assertFalse(ask('dsolve', "y'' = -5abs(y), y(pi) = -1, y(4) = 1")['ok'])  # it changes on the way
        both = "y = C*exp(x) - 2 o y = C*exp(-x) + 2"
        self.assertEqual(ask('dsolve', "y' = abs(y)+2")['text'], both)
        self.assertIn('solo para los valores', ask('dsolve', "y' = abs(y), y(0) = a")['warnings'][0])

    def test_a_solution_says_where_it_holds(self):
        for typed, expected, told in [
            ("y' = abs(y)+1, y(0) = 0", 'exp(x)-1', 'Vale para x ≥ 0.'),
            ("y' = abs(y)-2, y(0) = 1", '2-exp(x)', 'Vale para x ≤ ln 2.'),
            ("y' = sqrt(1-y^2), y(0) = 0", 'sin(x)', 'Vale para −π/2 ≤ x ≤ π/2.'),
        ]:
            with self.subTest(typed):
                answer = ask('dsolve', typed)
                self.assertTrue(same_value(right_sides(answer)[0], parse(expected)), answer['text'])
                self.assertEqual(answer['warnings'][-1], told)

    def test_a_family_says_that_bars_part_it(self):
        self.assertIn('solo para los valores de C', ask('dsolve', "y' = abs(y)+1")['warnings'][0])
        self.assertEqual(ask('dsolve', "y' = abs(x)*y")['warnings'], [])

    def test_no_solution_is_claimed_only_where_there_is_none(self):
        for typed, is_claimed in [
            ("x*y' = y, y(0) = 1", True),
            ("y' = 1/(2+cos(x)), y(0) = 0, y(2*pi) = 0", True),
            ("x*y' = 2y, y(-1) = 1, y(1) = 5", False),  # x² on the left, 5x² on the right
            ("y'' - 5y = abs(x), y(-1) = -1, y'(-1) = 1", False),
            ("y'' + 3y' - y = 1/cos(x), y(-1) = 0, y(2) = 2", False),
        ]:
            with self.subTest(typed):
                self.assertEqual('Ninguna' in ask('dsolve', typed).get('error', ''), is_claimed)

    def test_the_solution_that_a_family_only_comes_near_to(self):
        for typed, last in [("y' = y^2 - 2/x^2", '1/x'), ("x*y' = y^2-(2*x+1)*y+x^2+2*x", 'x+1')]:
            self.assertTrue(same_value(right_sides(ask('dsolve', typed))[-1], parse(last)), typed)
        self.assertEqual(ask('dsolve', "y' = y^2 - 2/x^2, y(1) = 1")['text'], 'y = 1/x')
        self.assertEqual(ask('dsolve', "y' = abs(y-1) - 1, y(2) = 2")['text'], 'y = 2')

    def test_conditions_on_both_sides_of_a_place_without_value(self):
        for typed, place in [
            ("4x^2*y'' + y = 0, y(-1) = 0, y(1) = 1", 0),
            ("x^2*y'' + 4x*y' + 2y = 0, y(-1) = 0, y(1) = 1", 0),  # (x + 1)/(2x²)
            ("(x-1)*y'' + 2y' = 0, y(0) = 0, y(3) = 1", 1),  # 2x/(3(x − 1))
            ("x^2*y'' = a, y(-1) = 0, y(1) = 0", 0),
            ("x^2*y'' - 2y = 0, y(-1) = a, y(1) = b", 0),
            ("y'' = sec(x)^2, y(32) = 0, y(34) = 0", '21π/2'),
            ("y'' + y = 1/cos(x), y(0) = 1, y(3) = 0", 'π/2'),  # its slope is infinite there
            ("y'' = 1 + (y')^2, y'(0) = 0, y(2) = 0", 'π/2'),
        ]:
            with self.subTest(typed):
                self.assertIn(f'a los dos lados de x = {place},', ask('dsolve', typed)['error'])
        self.assertEqual(ask('dsolve', "x^2*y'' - 2y = 0, y(-1) = 1, y(1) = 1")['text'], 'y = x^2')
        self.assertEqual(ask('dsolve', "y'' = ln(x^2), y(-1) = 0, y(1) = 0")['text'], 'y = x^2*log(Abs(x)) - 3*x^2/2 + 3/2')
        self.assertEqual(ask('dsolve', "y'' = (y')^2, y'(0) = 1")['text'], 'y = C_2 - log(Abs(x - 1))')
        # The constant that is left free may be the one with which x² goes on beyond 0.
        left_free = ask('dsolve', "x^2*y'' + x*y' - 4y = 0, y(-1) = 1, y(1) = 1")
        self.assertEqual(left_free['text'], 'y = C_2/x^2 + x^2*(1 - C_2)')

    def test_solutions_lost_by_dividing_come_back(self):
        self.assertEqual(ask('dsolve', "y' = y^2")['text'], 'y = 1/(C - x) o y = 0')
        self.assertEqual(ask('dsolve', "y' = y^2, y(0) = 0")['text'], 'y = 0')

    def test_constant_solutions_at_every_turn(self):
        for typed, constants in [
            ("y' = sin(x)*cos(y)^2", 'y = pi/2 + pi*n (n entero)'),
            ("y' = x*tan(y)", 'y = pi*n (n entero)'),
            ("n' = sin(2n)", 'n = pi*k/2 (k entero)'),
            ("y' = cos(x+y)", 'y = pi - x + 2*pi*n (n entero)'),
            ('cos(y)dx + (x*sin(y)+cos(y)^2)dy = 0', 'y = pi/2 + pi*n (n entero)'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('dsolve', typed)['text'].split(' o ')[1:], [constants])
        self.assertNotIn('n entero', ask('dsolve', "y' = sqrt(y)*sin(y)")['text'])  # there is no √(−π)
        for typed, particular in [
            ("y' = sin(x)*cos(y)^2, y(0) = pi/2", 'pi/2'),
            ("y' = sin(x)*cos(y)^2, y(0) = pi", 'pi+atan(1-cos(x))'),
            ("y' = sin(y), y(1) = -3pi", '-3pi'),
            ("y' = x*tan(y), y(0) = pi/6", 'asin(exp(x^2/2)/2)'),
            ("y' = cos(x+y), y(2) = 3pi-2", '3pi-x'),
            ("y'' = cos(y')^2, y(0) = 1, y'(0) = pi/2", '1+pi*x/2'),
        ]:
            with self.subTest(typed):
                (found,) = right_sides(ask('dsolve', typed))
                self.assertTrue(same_value(found, parse(particular)), found)

    def test_an_integral_left_as_it_is_begins_at_the_condition(self):
        found = ask('dsolve', "y' = x*sin(y)/y, y(1) = 2")['text']
        self.assertEqual(found, 'Integral(s/sin(s), (s, 2, y)) = (x^2 - 1)/2')

    def test_conditions(self):
        self.assertEqual(ask('dsolve', "y' = 1 + y^2, y(0) = -1")['text'], 'y = tan(x - pi/4)')
        for typed, expected in [
            ("y'' + 4y = sin(2x), y(0) = 1, y'(0) = 0", '(1-x/4)*cos(2x)+sin(2x)/8'),
            ("y'' + y = 0, y(pi) = 0, y'(pi) = 1", '-sin(x)'),
            ("y' = 2y, y'(pi) = 3", '3/2*exp(2x-2pi)'),
            ("y' = -x/y, y(0) = -2", '-sqrt(4-x^2)'),
            ("y' = x*y^(1/3), y(0) = -1", '-(x^2/3+1)^(3/2)'),
            ("y' = y + y^(1/3), y(0) = -1", '-(2*exp(2x/3)-1)^(3/2)'),
            ("y' = (3x^2+4x+2)/(2*(y-1)), y(0) = -1", '1-sqrt(x^3+2x^2+2x+4)'),
            ('(2x-y)dx + (2y-x)dy = 0, y(1) = 3', '(x+sqrt(28-3x^2))/2'),
            ("y' = y*ln(y), y(0) = 2", '2^(e^x)'),
            ("P' = 0.1*P*(1-P/100), P(0)=10", '100/(1+9*exp(-x/10))'),
            ("x' = -2x, x(0) = 5", '5*exp(-2t)'),
            ("y'' + y = 0, y(0) = 0, y(pi/2) = 1", 'sin(x)'),
            ("x^2*y'' + x*y' - y = x^2, y(1) = 0, y'(1) = 0", 'x^2/3-x/2+1/(6x)'),
            ("x^2*y'' + x*y' + y = 0, y(-1) = 1, y'(-1) = 0", 'cos(log(-x))'),
            ("4x^2*y'' + y = 0, y(-1) = 1, y'(-1) = 0", 'sqrt(-x)*(1-log(-x)/2)'),
            ("2x*y' = y, y(-1) = 1", 'sqrt(-x)'),
            ('y dx - 2x dy = 0, y(-1) = 1', 'sqrt(-x)'),
            ("2x*y' + y = a, y(-1) = 0", 'a-a/sqrt(-x)'),
            ("y' = a*x/y, y(-1) = 2", 'sqrt(a*x^2-a+4)'),
            ("y'' = 1 + (y')^2, y(0) = 0, y'(0) = 0", '-log(abs(cos(x)))'),
            ("y'' = 1 + (y')^2, y(0) = 0, y'(0) = 1", '-log(abs(cos(x+pi/4)))-log(2)/2'),
        ]:
            with self.subTest(typed):
                answer = ask('dsolve', typed)
                self.assertTrue(same_value(right_sides(answer)[0], parse(expected)), answer['text'])
                self.assertEqual(answer['warnings'], [])
        self.assertEqual(ask('dsolve', "y' = y", ics='y(0) = 3')['text'], 'y = 3*exp(x)')
        self.assertIn('Ninguna solución', ask('dsolve', "y'' + y = 0, y(0) = 0, y(pi) = 1")['error'])
        self.assertIn('No encontré', ask('dsolve', "y' = k*y, y(0) = 1, y(5) = 2")['error'])  # there is one for k = ln(2)/5

    def test_letters(self):
        fall = right_sides(ask('dsolve', "y'' = g - k*(y')^2, y(0) = 0, y'(0) = 0"))[0]
        self.assertTrue(same_value(fall, parse('log(cosh(x*sqrt(g*k)))/k')), fall)
        answer = ask('dsolve', "m*x'' + k*x = 0")
        self.assertEqual(answer['warnings'], ['Se supone que k y m son positivas.'])
        t, k, m = sym('t'), sym('k'), sym('m')
        x = right_sides(answer)[0].subs({k: 3, m: 2})
        self.assertTrue(same_value(2 * x.diff(t).diff(t), -3 * x))

    def test_letters_for_which_there_are_other_solutions(self):
        for typed, provisos in [
            ("y'' + k*y = 0, y(0) = 0, y(pi) = 0", ['Vale si sen(π·√k) ≠ 0.']),  # else also C·sen(√k·x)
            ("y'' + k*y = 0, y(0) = 0, y'(0) = 0", []),
            ("y'' + w^2*y = 0, y(1) = 0, y(2) = 1", ['Vale si sen w ≠ 0.']),
            ("y'' + 2y' + k*y = 0, y(0) = 0, y(1) = 1", ['Vale si 1 − e^(−2·√(1 − k)) ≠ 0.']),
            ("y'' - k*y = 0, y(-1) = 0, y(1) = 0", []),  # e^(4√k) > 1
            ("y'' + w^2*y = sin(x), y(1) = 1, y'(1) = 0", ['Vale si w − 1 ≠ 0.']),
            ("y'' + 4y' + k*y = 0", ['Vale si k − 4 ≠ 0.']),
            ("y'' + 2a*y' + a^2*y = 0", []),
            ("x^2*y'' + x*y' + k*y = 0", []),
        ]:
            with self.subTest(typed):
                positive, *others = ask('dsolve', typed)['warnings']
                self.assertIn('positiva', positive)
                self.assertEqual(others, provisos)

    def test_no_known_solution(self):
        answer = ask('dsolve', "y' + x*y = sin(x), y(1) = 2")
        self.assertEqual(answer['warnings'], ['No encontré la primitiva de alguna integral, y se deja indicada.'])
        self.assertIn('No conozco un método', ask('dsolve', "y'' = -sin(y)")['error'])
        self.assertIn('una sola ecuación', ask('dsolve', "x' = y, y' = -x")['error'])

    def test_steps_follow_the_method(self):
        self.assertEqual(
            titles(ask('dsolve', "y'' + 4y = sin(2x), y(0) = 1, y'(0) = 0")),
            [
                'Ecuación característica',
                'Solución homogénea',
                'Forma de la particular',
                'Hallar A y B',
                'Solución general',
                'Constantes',
                'Solución',
            ],
        )


if __name__ == '__main__':
    unittest.main()
