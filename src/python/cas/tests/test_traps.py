"""Questions on which a careless algebra system gives a wrong answer with a straight face. Answers worked by hand."""

import unittest

from asking import ask


def said(answer):
    return ' | '.join([answer.get('text') or answer['error'], *answer.get('warnings', ())])


class Traps(unittest.TestCase):
    def test_rewriting_keeps_the_negative_numbers(self):
        for op, typed, expected in [
            ('simplify', 'ln(x^2)/2', 'log(Abs(x))'),
            ('simplify', 'ln(x^2)-ln(x)', 'log(x)'),
            ('simplify', '(x^(2/3))^(3/2)', 'Abs(x)'),
            ('evaluate', 'sqrt(x^(2/3))', 'Abs(x)^(1/3)'),
            ('expand', 'ln(x^2)', '2*log(x) | Vale si x > 0.'),
            ('solve', '(x^(2/3))^(3/2)=8', '{-8, 8}'),
            ('diff', 'x*abs(x)', '2*Abs(x)'),
        ]:
            with self.subTest(typed):
                self.assertEqual(said(ask(op, typed)), expected)
        self.assertEqual(said(ask('diff', 'abs(x)', order=2)), '0 | Vale donde x ≠ 0.')
        self.assertEqual(
            said(ask('dsolve', "f'(x)", defs=[{'name': 'f', 'params': ['x'], 'body': 'abs(x)'}])), 'x/Abs(x)'
        )

    def test_numbers_in_disguise_are_recognised_and_near_misses_are_not(self):
        self.assertEqual(said(ask('simplify', '(2+sqrt(5))^(1/3)+(2-sqrt(5))^(1/3)')), '1')
        self.assertEqual(said(ask('simplify', 'sin(20)*sin(40)*sin(80)', angle='deg')), 'sqrt(3)/8')
        self.assertEqual(said(ask('simplify', 'tanh(900)')), 'tanh(900)')
        self.assertEqual(said(ask('summation', '1/(sqrt(k)+sqrt(k+1))', lower='1', upper='99')), '9')

    def test_decimals_stand_in_the_order_of_their_roots(self):
        answer = ask('solve', 'x^2=2')
        self.assertEqual(answer['latex'].startswith('x = -'), answer['numeric'].startswith('-'))

    def test_a_zero_in_disguise_is_a_zero(self):
        self.assertEqual(said(ask('limit', 'ln(abs(tan(x/2)-3+2*sqrt(2)))', point='asin(1/3)', dir='+')), '-oo')
        for typed, b in [('1/(1-3*sin(x))', '1'), ('1/(13/16+cos(x))', '2pi'), ('1/(x-cos(x))', '1')]:
            with self.subTest(typed):
                self.assertEqual(ask('integrate', typed, lower='0', upper=b)['text'], 'diverge')
        self.assertEqual(ask('integrate', '(x^3-3)/(x-3^(1/3))', lower='0', upper='3')['numeric'][:6], '21.730')

    def test_steps_of_the_integrand_do_not_hide_between_samples(self):
        self.assertEqual(ask('integrate', 'floor(x)', lower='0', upper='60')['text'], '1770')
        self.assertEqual(ask('integrate', 'floor(e^x)', lower='0', upper='2')['text'][:11], '5.474838638')  # 14 − ln 7!

    def test_exponentials_compete_as_a_whole(self):
        self.assertIn('0 si 0 < a < 10. Si a = 10, es 1.', said(ask('limit', 'a^x/10^x', var='x', point='oo')))
        self.assertIn('0 si 0 < a < 3. Si a = 3, es 1.', said(ask('limit', '(a^x+2^x)/3^x', var='x', point='oo')))
        self.assertIn('si s > 9. Si s ≤ 9', said(ask('integrate', 'e^(-s*x)*cosh(9x)', var='x', lower='0', upper='oo')))

    def test_series_are_tried_on_the_edges_of_their_condition(self):
        for typed, expected in [
            ('x^2/(1+x^2)^k', 'x^2 + 1 | La fórmula vale si x ≠ 0. | Con x = 0 converge, pero la fórmula no sirve.'),
            ('x^k', '1/(1 - x) | La suma converge solo si |x| < 1; si no, diverge.'),
            ('x^k/(k+1)!', '(exp(x) - 1)/x | Con x = 0 converge, pero la fórmula no sirve.'),
            (
                'x^k/(k+1)',
                '-log(1 - x)/x | La suma converge solo si −1 ≤ x < 1; si no, diverge.'
                ' | Con x = 0 converge, pero la fórmula no sirve.',
            ),
        ]:
            with self.subTest(typed):
                self.assertEqual(said(ask('summation', typed, lower='0', upper='oo')), expected)

    def test_initial_values_choose_the_branch(self):
        for typed, expected in [
            ("y'=cos(y)^2, y(0)=pi", 'y = atan(x) + pi'),
            ("y'=1/cos(y), y(0)=pi", 'y = pi - asin(x)'),
            ("y'=3*y^(2/3), y(0)=0", 'y = x^3 o y = 0 | La solución no es única: por ese punto pasan varias.'),
        ]:
            with self.subTest(typed):
                self.assertEqual(said(ask('dsolve', typed)), expected)
        self.assertIn('w − 1 ≠ 0', said(ask('dsolve', "y''+y=cos(w*x)")))

    def test_the_fundamental_theorem_needs_no_primitive(self):
        for op, typed, expected in [
            ('diff', 'integrate(sqrt(1+t^3),t,0,x)', 'sqrt(x^3 + 1)'),
            ('diff', 'integrate(e^(-t^2),t,x,x^2)', '2*x*exp(-x^4) - exp(-x^2)'),
            ('diff', 'integrate(x*t,t,0,x)', '3*x^2/2'),
            ('diff', 'integrate(1/t,t,0,x)', None),  # it diverges
            ('limit', 'x*integrate(e^(t^2),t,0,x)/(1-e^(x^2))', '-1'),
            ('limit', 'integrate(1/t,t,x,2x)', 'log(2)'),  # its limits meet, and yet it is not 0
        ]:
            with self.subTest(typed):
                self.assertEqual(ask(op, typed, var='x').get('text'), expected)

    def test_powers_of_a_matrix(self):
        self.assertEqual(said(ask('evaluate', '[[1,1],[0,1]]^n')), 'Matrix([[1, n], [0, 1]])')
        self.assertFalse(ask('evaluate', '[[0,1],[0,0]]^n')['ok'])

    def test_conditions_beside_letters_and_waves(self):
        for typed, expected in [
            ('x^2=a, x>0', '{sqrt(a)} | Vale si a > 0.'),
            ('y=sin(x), y=cos(x)', '{x = pi/4 + pi*n, y = (-1)^n*sqrt(2)/2}'),
            ('sin(x)+sin(y)=1, x+y=pi, 0<x<pi/2', '{x = pi/6, y = 5*pi/6}'),
            ('sin(x)+cos(y)=2, sin(x)-cos(y)=0', '{x = pi/2 + 2*pi*n, y = 2*pi*k}'),
        ]:
            with self.subTest(typed):
                self.assertEqual(said(ask('solve', typed)), expected)
        self.assertFalse(ask('solve', 'sin(x)+sin(y)=1, x+y=pi, 1000<x<1010')['ok'])  # not "no solution"


if __name__ == '__main__':
    unittest.main()
