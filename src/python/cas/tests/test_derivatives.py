import unittest

from asking import ask, titles
from tv_core import parse, same_value


class Derivatives(unittest.TestCase):
    # The derivation that a teacher writes: the answer, and the moves that lead to it.
    BOARD = [
        ('3x^4-5x^2+7', '12*x^3 - 10*x', ['Regla de la potencia', 'Factores constantes', 'Regla de la suma']),
        (
            'x^2*sin(x)',
            'x*(x*cos(x) + 2*sin(x))',
            ['Regla de la potencia', 'Derivada del seno', 'Regla del producto', 'Simplificar'],
        ),
        ('(x^2+1)/(x-1)', '(x^2 - 2*x - 1)/(x - 1)^2', ['Derivar arriba y abajo', 'Regla del cociente', 'Simplificar']),
        ('x^2/(x^2-4x+4)', '-4*x/(x - 2)^3', ['Derivar arriba y abajo', 'Regla del cociente', 'Simplificar']),
        (
            'atan((x-1)/(x+1))',
            '1/(x^2 + 1)',
            ['Derivar arriba y abajo', 'Regla del cociente', 'Cadena en el arcotangente', 'Simplificar'],
        ),
        ('(3x^2+1)^5', '30*x*(3*x^2 + 1)^4', ['Derivar lo de dentro', 'Regla de la cadena', 'Simplificar']),
        (
            'e^(sin(x^2))',
            '2*x*exp(sin(x^2))*cos(x^2)',
            ['Derivar lo de dentro', 'Cadena en el seno', 'Cadena en la exponencial'],
        ),
        ('x^x', 'x^x*(log(x) + 1)', ['Tomar logaritmos', 'Derivar los dos lados', 'Despejar y′']),
        ('x^2+x*y+y^2=7', '-(2*x + y)/(x + 2*y)', ['Derivar los dos lados', 'Agrupar y′', 'Despejar y′']),
    ]

    def test_derivations_of_the_classroom(self):
        for typed, text, moves in self.BOARD:
            with self.subTest(typed):
                answer = ask('diff', typed, var='x')
                self.assertEqual((answer['text'], titles(answer)), (text, moves))

    def test_what_is_asked_for_may_have_a_value_already(self):
        defs = [{'name': name, 'params': [], 'body': body} for name, body in {'a': '2', 't': '5', 'v': '9', 'x': '7'}.items()]
        defs.append({'name': 'g', 'params': ['x'], 'body': 'a*x^2'})
        for op, typed, expected in [
            ('diff', 'x^3', '3*x^2'),
            ('diff', 'a*x^2', '4*x'),
            ('diff', 'b*x^2', '2*b*x'),
            ('diff', 'g(x)', '4*x'),
            ('diff', 't^2', '2*t'),
            ('diff', 'a*v^2', '4*v'),
            ('diff', 'a^2', '2*a'),
            ('diff', 'a*u^2', '4*u'),
            ('diff', 'x^2 + y^2 = 25', '-x/y'),
            ('integrate', '3*x^2', 'x^3'),
            ('integrate', 'a*t', 't^2'),
            ('evaluate', 'diff(x^2) + 1', '2*x + 1'),
            ('evaluate', 'a*x + diff(x^2, x)', '4*x'),
            ('evaluate', 'integrate(a*x)', 'x^2'),
            ('integrate', 'a', 'a^2/2'),
            ('series', 'x^2 + a', '2 + x^2'),
        ]:
            self.assertEqual(ask(op, typed, defs=defs)['text'], expected, typed)
        self.assertEqual(ask('integrate', 'x^2', lower='0', upper='3', defs=defs)['text'], '9')
        defs.append({'name': 'y', 'params': [], 'body': '3'})
        self.assertEqual(ask('diff', 'x^2 + y^2 = 25', defs=defs)['text'], '-x/y')

    def test_textbook_values(self):
        for typed, text in [
            ('tan(x)', 'sec(x)^2'),
            ('ln(x)', '1/x'),
            ('x^n', 'n*x^(n - 1)'),
            ('x^pi', 'pi*x^(-1 + pi)'),
            ('asin(x)', '1/sqrt(1 - x^2)'),
            ('atan(x)', '1/(x^2 + 1)'),
            ('2^x', '2^x*log(2)'),
            ('cbrt(x)', '1/(3*x^(2/3))'),
            ('log10(x)', '1/(x*log(10))'),
            ('sqrt(x^2+1)', 'x/sqrt(x^2 + 1)'),
            ('ln(x+sqrt(x^2+1))', '1/sqrt(x^2 + 1)'),
            ('ln(abs(x))', '1/x'),
            ('7', '0'),
            ('x', '1'),
            ('x/(x^2+1)', '(1 - x^2)/(x^2 + 1)^2'),
            ('a*x^2+b*x', '2*a*x + b'),
            ('x^2*e^x', 'x*(x + 2)*exp(x)'),
            ('(x+1)^3*(x-2)^4', '(x - 2)^3*(x + 1)^2*(7*x - 2)'),
        ]:
            with self.subTest(typed):
                answer = ask('diff', typed, var='x')
                self.assertTrue(same_value(parse(answer['text']), parse(text)), answer['text'])
                self.assertTrue(answer['steps'])

    def test_higher_orders(self):
        answer = ask('diff', 'x^4*e^x', var='x', order=3)
        self.assertTrue(same_value(parse(answer['text']), parse('(x^4+12x^3+36x^2+24x)*e^x')))
        self.assertEqual(titles(answer), ['Primera derivada', 'Segunda derivada', 'Tercera derivada'])
        self.assertFalse(ask('diff', 'x', var='x', order=1000)['ok'])

    def test_formulas_that_hide_a_corner_name_it(self):
        for typed, order, text in [('abs(x)', 2, '0'), ('max(x,0)', 1, 'Heaviside(x)'), ('max(x^2,4)', 2, '2*Heaviside(x^2 - 4)')]:
            with self.subTest(typed):
                answer = ask('diff', typed, var='x', order=order)
                self.assertEqual((answer['text'], len(answer['warnings'])), (text, 1))

    def test_what_has_no_derivative_is_refused(self):
        for typed in ['floor(x)', 'x<3', 'x=2']:
            with self.subTest(typed):
                self.assertFalse(ask('diff', typed, var='x')['ok'])

    def test_a_corner_has_no_derivative(self):
        for typed, point, text in [
            ('max(x,1)', '1', None),
            ('max(x^2,x)', '1', None),
            ('min(sin(x),cos(x))', 'pi/4', None),
            ('max(x,0)^2', '0', '0'),
            ('max(x^2,2x-1)', '1', '2'),
            ('x*sqrt(x)', '0', None),  # nothing lies left of 0
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('diff', typed, var='x', point=point).get('text'), text)


if __name__ == '__main__':
    unittest.main()
