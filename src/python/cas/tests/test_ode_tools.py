import unittest

import sympy as sp
from asking import ask, titles

from tv_core import parse, same_value, sym, value_at

x = sym('x')


def tool(sub, expr, **fields):
    answer = ask('edo', expr, sub=sub, **fields)
    return {**answer, **answer.get('data', {})}


def fitting(answer):
    return ' '.join(check['id'] for check in answer['checks'] if check['ok'])


class Solving(unittest.TestCase):
    def assert_same(self, text, expected):
        self.assertTrue(same_value(parse(text), parse(expected)), text)

    def test_every_type_that_fits_solves_by_its_own_steps(self):
        for typed, types, particular in [
            ("y' = cos(x), y(0) = 1", 'direct separable linear exact', '1+sin(x)'),
            ("y' = -x/y, y(0) = 2", 'separable homogeneous bernoulli exact', 'sqrt(4-x^2)'),
            ("xy' + y = 2x, y(1) = 2", 'linear homogeneous exact', 'x+1/x'),
            ("y' = x + y, y(0) = 0", 'linear line factor', 'e^x-x-1'),
            ("y'' = 6x, y(1) = 1, y'(1) = 3", 'direct constant euler variation without_y', 'x^3'),
            ("y'' + 4y = sin(2x), y(0) = 1, y'(0) = 0", 'constant variation', '(1-x/4)*cos(2x)+sin(2x)/8'),
            ("y y'' = y'^2, y(0) = 1, y'(0) = 2", 'without_x', 'e^(2x)'),
        ]:
            self.assertEqual(fitting(tool('solve', typed)), types)
            paths = set()
            for method in types.split():
                with self.subTest(typed, method=method):
                    answer = tool('solve', typed, method=method)
                    self.assertEqual((answer['method'], answer['warnings']), (method, []))
                    self.assert_same(answer['particularJs'][0], particular)
                    paths.add(tuple(titles(answer)))
            self.assertEqual(len(paths), len(types.split()))

    def test_conditions_at_any_number(self):
        for typed, particular in [
            ("y' = 2y, y(ln(2)) = 1", 'e^(2x)/4'),
            ("y' = y/x, y(e) = 1", 'x/e'),
            ("y'' - y = 0, y(0) = 1, y'(ln(2)) = 2", 'e^x'),
        ]:
            with self.subTest(typed):
                self.assert_same(tool('solve', typed)['particularJs'][0], particular)

    def test_clairaut_and_lagrange(self):
        answer = tool('solve', "y = x y' + y'^2, y(0) = 1")
        self.assertEqual((answer['singularJs'], sorted(answer['particularJs'])), (['-x^2/4'], ['1 - x', 'x + 1']))
        (envelope,) = tool('solve', "y = x y' + sqrt(1 + y'^2)")['singularJs']
        self.assertAlmostEqual(value_at(parse(envelope), {x: 0.6}), 0.8)
        answer = tool('solve', "y = 2x y' + y'^2")
        self.assert_same(answer['paramJs']['x'], 'C1/p^2 - 2p/3')
        self.assertEqual((answer['verify'], answer['singularJs']), ('parametric', ['0']))

    def test_constant_solutions_at_every_turn_are_drawn(self):
        answer = tool('solve', "y' = sin(y), y(0) = pi")
        self.assertLessEqual({'-pi', '0', 'pi', '2*pi'}, set(answer['singularJs']))
        self.assertEqual(answer['particularJs'], ['pi'])

    def test_constant_solutions_survive_the_reduction_of_order(self):
        for typed in ("y'' = y'^2", "y'' = 2y y'"):
            self.assertEqual(tool('solve', f"{typed}, y(0) = 1, y'(0) = 0")['particularJs'], ['1'])

    def test_without_a_formula_it_still_answers(self):
        answer = tool('solve', "P' = t^2 + P^2, P(0) = 1")
        self.assertEqual((answer['rhsJs'], answer['ics'], answer['x']), ('x^2 + y^2', [[0, 0, 1]], 't'))
        self.assertNotIn('general', answer)

    def test_impossible_conditions_leave_the_general_solution(self):
        answer = tool('solve', "y'' + y = 0, y(0) = 0, y(pi) = 1")
        self.assertEqual(answer['warnings'], ['Ninguna solución cumple las condiciones.'])
        self.assertEqual(('general' in answer, 'particular' in answer), (True, False))
        self.assertNotIn('particular', tool('solve', "y' = -x/y, y(0) = 0"))  # y² = −x² is no curve

    def test_letters_are_not_drawn(self):
        answer = tool('solve', "y' = k y")
        self.assertEqual((answer['generalJs'], 'rhsJs' in answer), ([], False))
        self.assertIn('depende de k', answer['warnings'][0])


class Responses(unittest.TestCase):
    def test_steps_and_impulses(self):
        for typed, values in [
            ("y'' + y = delta(t-pi), y(0)=0, y'(0)=0", {2: 0, 4: -sp.sin(4)}),
            ("y' + y = delta(t), y(0) = 0", {1: sp.exp(-1)}),
            ("y' + y = u(t-1) - u(t-3), y(0) = 0", {0.5: 0, 2: 1 - sp.exp(-1), 4: sp.exp(-1) - sp.exp(-3)}),
            ("u' + u = 1, u(0) = 0", {1: 1 - sp.exp(-1)}),
        ]:
            with self.subTest(typed):
                answer = tool('laplace', typed)
                self.assertTrue(answer['verify'])
                for at, expected in values.items():
                    self.assertAlmostEqual(float(parse(answer['yJs']).subs(x, at)), float(expected))
        self.assertIn('Sobran condiciones', tool('laplace', "y' = y, y(0) = 1, y(1) = 5")['error'])

    def test_the_check_notices_a_wrong_jump(self):
        from tv_laplace_steps import _solves

        t = sym('t')
        for height in (1, 2):
            response = height * sp.exp(1 - t) * sp.Heaviside(t - 1)
            self.assertIs(_solves([1, 1], sp.DiracDelta(t - 1), t, response, [0]), height == 1)

    def test_stability_is_exact(self):
        kinds = {'estable': 'stable', 'marginalmente estable': 'marginal', 'inestable': 'unstable'}
        for H, verdict in [
            ('1/(s^3+2s^2+3s+1)', 'estable'),
            ('1/(s^2+10^(-30)s+1)', 'estable'),
            ('1/(s^2+sqrt(2)s+1)', 'estable'),
            ('1/(s^3+s^2+s+1)', 'marginalmente estable'),
            ('1/(s^4+3s^2+1)', 'marginalmente estable'),
            ('1/(s^3+s^2+s+2)', 'inestable'),
            ('1/(s^2+1)^2', 'inestable'),
            ('1/s^2', 'inestable'),
            ('1/(s^2-1)', 'inestable'),
            ('s^2/(s+1)', 'inestable'),
        ]:
            with self.subTest(H):
                found = tool('transfer', H)
                self.assertEqual((found['stability'], found['verdict'].split(':')[0]), (kinds[verdict], verdict))

    def test_poles_beyond_the_table(self):
        import mpmath

        for H in ('1/(s^3+2s^2+3s+1)', 's/(2s^3+s+1)^2', '1/(s^2+1)^3', '1/(2s^2-4)^2', '1/(s^4+3s^2+1)'):
            with self.subTest(H):
                expected = mpmath.invertlaplace(sp.lambdify(sym('s'), parse(H), 'mpmath'), 1.5)
                self.assertAlmostEqual(value_at(parse(tool('transfer', H)['impulseJs']), {x: 1.5}), float(expected))


class Series(unittest.TestCase):
    def test_both_series_solve_the_equation_and_are_independent(self):
        for coefficients, x0, kind, has_logarithm in [
            (('1', '0', '-x'), 0, 'ordinary', False),
            (('1+x^2', 'x', '1'), 1, 'ordinary', False),
            (('1', '0', 'sin(x)'), 0, 'ordinary', False),
            (('2x', '1', '1'), 0, 'distinct', False),
            (('x', '1', 'x'), 0, 'double', True),
            (('x^2', 'x', 'x^2-4'), 0, 'integer', True),
            (('x^2', 'x', 'x^2-1/4'), 0, 'integer', False),
            (('1-x^2', '-2x', '2'), 1, 'double', True),
            (('x^2', 'x', '1+x'), 0, 'complex', True),
        ]:
            typed = "({})*y'' + ({})*y' + ({})*y = 0".format(*coefficients)
            with self.subTest(typed):
                answer = tool('series', typed, x0=str(x0), terms=12)
                self.assertEqual((answer['kind'], 'log' in answer['y2Js']), (kind, has_logarithm))
                a, b, c = map(parse, coefficients)
                y1, y2 = parse(answer['y1Js']), parse(answer['y2Js'])
                near = {x: x0 + 0.1}
                for y in (y1, y2):
                    self.assertLess(abs(value_at(a * y.diff(x).diff(x) + b * y.diff(x) + c * y, near)), 1e-8)
                self.assertGreater(abs(value_at(y1 * y2.diff(x) - y2 * y1.diff(x), near)), 0.1)

    def test_the_n_of_legendre_is_no_index(self):
        rule = tool('series', "(1-x^2)*y'' - 2x*y' + n*(n+1)*y = 0")['rec']
        # aₖ = −(n − k + 2)(n + k − 1)/(k(k − 1))·aₖ₋₂
        self.assertIn(
            r'\frac{\left(k - n - 2\right) \left(k + n - 1\right)}{k \left(k - 1\right)}\,a_{k-2}', rule
        )

    def test_radius_refusals_and_bounds(self):
        self.assertAlmostEqual(tool('series', "(1+x^2)y'' + y = 0", x0='1')['radius'], 2**0.5)
        self.assertEqual(tool('series', "(1-x^2)y'' - 2x y' + 6y = 0")['y1'], r'1 - 3\,x^{2}')
        self.assertIn('x^{29}', tool('series', "y'' + y = 0", terms=10**6)['y2'].split('cdots')[0][-12:])
        for typed in ("x^3 y'' + y = 0", "y'' + abs(x) y = 0", "y'' + sqrt(x) y = 0"):
            self.assertIn('irregular', tool('series', typed)['error'])
        self.assertIn('lineal homogénea', tool('series', "y'' + y = x")['error'])


if __name__ == '__main__':
    unittest.main()
