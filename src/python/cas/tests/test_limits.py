import re
import unittest
from unittest import mock

from asking import ask, titles
from sympy import S, nan, oo
from tv_core import parse, same_value, steps_ending_in
from tv_limit_evidence import agrees
from tv_limit_values import Way


class Limits(unittest.TestCase):
    # The technique that a teacher would use, and the value.
    BOARD = [
        ('(x^2+3)/(x+1)', '2', '', '7/3', ['Sustituir x = 2']),
        ('(x^2-4)/(x-2)', '2', '', '4', ['Indeterminación 0/0', 'Factorizar', 'Simplificar', 'Sustituir x = 2']),
        (
            '(sqrt(x+1)-1)/x',
            '0',
            '',
            '1/2',
            ['Indeterminación 0/0', 'Multiplicar por el conjugado', 'Simplificar', 'Sustituir x = 0'],
        ),
        # The factor that cancels may be written with the other sign.
        ('(2-x)/(x^2-4)', '2', '', '-1/4', ['Indeterminación 0/0', 'Factorizar', 'Simplificar', 'Sustituir x = 2']),
        ('(x^2-pi^2)/(x-pi)', 'pi', '', '2*pi', ['Indeterminación 0/0', 'Factorizar', 'Simplificar', 'Sustituir x = π']),
        (
            '(1-sqrt(x))/(x-1)',
            '1',
            '',
            '-1/2',
            ['Indeterminación 0/0', 'Multiplicar por el conjugado', 'Simplificar', 'Sustituir x = 1'],
        ),
        ('sin(x)/x', '0', '', '1', ['Límite por la izquierda', 'Límite por la derecha']),
        (
            '(1-cos(x))/x^2',
            '0',
            '',
            '1/2',
            ['Indeterminación 0/0', 'Multiplicar por 1 + cos x', 'Pasar a senos', 'Límite notable'],
        ),
        (
            '(e^x-1-x)/x^2',
            '0',
            '',
            '1/2',
            ['Indeterminación 0/0', 'Regla de L’Hôpital', 'L’Hôpital otra vez', 'Sustituir x = 0'],
        ),
        ('(3x^2+1)/(2x^2-x)', 'oo', '', '3/2', ['Indeterminación ∞/∞', 'Dividir entre x²', 'Tomar límites']),
        ('(2^(x+1)+3^(x+1))/(2^x+3^x)', 'oo', '', '3', ['Indeterminación ∞/∞', 'Dividir entre 3^x', 'Tomar límites']),
        ('(4^(x+1)+3^x)/(2^(2x)+1)', 'oo', '', '4', ['Indeterminación ∞/∞', 'Dividir entre 2^(2x)', 'Tomar límites']),
        (
            '(2^(x+1)+3^x)/(2^x+3^x)',
            '-oo',
            '',
            '2',
            ['Indeterminación 0/0', 'Cambiar x por −x', 'Dividir entre 2^(−x)', 'Tomar límites'],
        ),
        ('x^2/e^x', '-oo', '', 'oo', ['Tomar límites']),
        ('ln(e^x+1)-x', 'oo', '', '0', ['Indeterminación ∞−∞', 'Reunir los logaritmos', 'Tomar límites']),
        (
            'x-ln(sinh(x))',
            'oo',
            '',
            'log(2)',
            ['Indeterminación ∞−∞', 'Pasar a exponenciales', 'Reunir los logaritmos', 'Tomar límites'],
        ),
        ('ln(x)/sqrt(x)', 'oo', '', '0', ['Indeterminación ∞/∞', 'Comparar crecimientos']),
        (
            '((x+1)/(x-1))^x',
            'oo',
            '',
            'exp(2)',
            ['Indeterminación 1^∞', 'Pasar a exponencial', 'Calcular el exponente', 'Volver al límite'],
        ),
        ('x/(x-2)', '2', '-', '-oo', ['Signo del denominador', 'Dividir entre casi cero']),
        (
            'abs(x)/x',
            '0',
            '',
            'undefined',
            ['Indeterminación 0/0', 'Límite por la izquierda', 'Límite por la derecha', 'No existe'],
        ),
    ]

    def test_the_form_is_that_of_what_is_written(self):
        for typed, point, form in [
            ('x^2*e^(-x)', 'oo', '0·∞'),
            ('x^2/e^x', 'oo', '∞/∞'),
            ('(x+1)*e^(-x)', 'oo', '0·∞'),
            ('x^2/(x+1)-x', 'oo', '∞−∞'),
            ('x^2/(x+1)+x', 'oo', '∞/∞'),
            ('e^(-x)/(1/x)', 'oo', '0/0'),
            ('x*e^x', '-oo', '0·∞'),
        ]:
            with self.subTest(typed):
                steps = ask('limit', typed, var='x', point=point)['steps']
                self.assertEqual(steps[0]['title'], f'Indeterminación {form}')

    def test_the_exponent_of_1_to_infinity_keeps_its_brackets(self):
        for typed, point, product in [
            ('((x+3)/(x-1))^(x+2)', 'oo', r'\left(x + 2\right)\left(\frac{x + 3}{x - 1} - 1\right)'),
            ('(1-1/x)^(2x)', 'oo', r'2 x\left(- \frac{1}{x}\right)'),
            ('(2-x)^tan(pi*x/2)', '1', r'\left(1 - x\right)\cdot \tan \frac{\pi x}{2}'),
        ]:
            with self.subTest(typed):
                self.assertIn(product, ask('limit', typed, var='x', point=point)['steps'][1]['latex'])

    def test_derivations_of_the_classroom(self):
        for typed, point, side, text, moves in self.BOARD:
            with self.subTest(typed):
                answer = ask('limit', typed, var='x', point=point, dir=side)
                self.assertEqual((answer['text'], titles(answer)), (text, moves))

    # Values from textbooks; each reaches another rule, or a place where a rule could go wrong.
    VALUES = [
        ('sqrt(x^2+x)-x', 'oo', '1/2'),
        ('(2x+sqrt(x^2+1))/(3x-1)', '-oo', '1/3'),
        ('sqrt(x^2+1)/x', '-oo', '-1'),
        ('(1+a/x)^x', 'oo', 'exp(a)'),
        ('cos(x)^(1/x^2)', '0', 'exp(-1/2)'),
        ('x^(1/x)', 'oo', '1'),
        ('x*ln(x)', '0', '0'),
        ('x^(1/x)', '0', '0'),  # at −1/2 and −1/4 it has values, but along no stretch
        ('(x-sin(x))/x^3', '0', '1/6'),
        ('(tan(x)-sin(x))/x^3', '0', '1/2'),
        ('sin(3x)/sin(5x)', '0', '3/5'),
        ('1/x-1/sin(x)', '0', '0'),
        ('x*(ln(x+1)-ln(x))', 'oo', '1'),
        ('(cbrt(x)+2)/(x+8)', '-8', '1/12'),
        ('factorial(x)/x^x', 'oo', '0'),
        ('(3^x+2^x)/(3^x-1)', 'oo', '1'),
        ('x*exp(x)', '-oo', '0'),
        ('x-ln(x)', 'oo', 'oo'),
        ('sin(x)/x', 'oo', '0'),
        ('x*sin(1/x)', '0', '0'),
        ('sin(1/x)', '0', 'undefined'),
        ('exp(1/x)', '0', 'undefined'),
        ('floor(x)', '2', 'undefined'),
        ('tan(x)', 'pi/2', 'undefined'),
        ('x+tan(x)', 'oo', 'undefined'),
        ('x/(2+cos(x))', 'oo', 'oo'),
        ('cos(x)/ln(x)', 'oo', '0'),
        ('(x^3+x^2)^(1/3)-x', '-oo', '1/3'),
        ('(x^5+2x^4)^(1/5)-x', '-oo', '2/5'),
        ('cbrt(x^3+1)/x', '-oo', '1'),
        ('1/cbrt(x)', '0', 'undefined'),
        ('x^100/1.01^x', 'oo', '0'),
        ('e^(e^x)/e^x', 'oo', 'oo'),
        ('e^x*sin(x)', 'oo', 'undefined'),
        ('((x+h)^2-x^2)/h', '0', '2*x'),
        # Equal growth in two clothes decides nothing.
        ('sqrt(4^x+2^x)-2^x', 'oo', '1/2'),
        ('sqrt(9^x+1)-e^(x*ln(3))', 'oo', '0'),
        ('ln(4^x+1)-2x*ln(2)', 'oo', '0'),
        ('sqrt(36^x+1)-2^x*3^x', 'oo', '0'),
        ('cosh(x)-e^x/2', 'oo', '0'),
        ('(x^2+x)/(x+1)-x', '-oo', '0'),
        ('(x^2+a*x)/(x+1)-x', 'oo', 'a - 1'),
        # What cancels is no evidence.
        ('x^2*(1-cos(1/x))', 'oo', '1/2'),
        ('x^4*(cos(1/x)-1+1/(2x^2))', 'oo', '1/24'),
        ('5^x*(sqrt(25^x+2)-5^x)', 'oo', '1'),
        # Beside a sine no conjugate frees a sum of roots.
        ('(sqrt(1+x)+sqrt(1-x)+sin(x)-2)/x', '0', '1'),
        ('Piecewise((x+3, x < 1), (x^2/(x+2), True))-x', 'oo', '-2'),
        ('Piecewise((2, x < 10^9), (3, True))', 'oo', '3'),
        # Waves: where L'Hôpital's rule says nothing, and where two ways to the goal part.
        ('x/(x+sin(x))', 'oo', '1'),
        ('(x+x^2*sin(1/x))/tan(x)', '0', '1'),
        ('sin(sqrt(x+1))-sin(sqrt(x))', 'oo', '0'),
        ('(2+sin(x))^x', 'oo', 'undefined'),
        ('e^(-1/x^2)/x', '0', '0'),
        ('factorial(x)/factorial(x+1)', 'oo', '0'),
        ('binomial(2x,x)^(1/x)', 'oo', '4'),
        ('x/factorial(x)^(1/x)', 'oo', 'e'),
        ('(x^2+(-1)^x*x)/(x^2+1)', 'oo', '1'),
    ]

    def test_values(self):
        for typed, point, text in self.VALUES:
            with self.subTest(typed):
                answer = ask('limit', typed, var='h' if 'h)' in typed else 'x', point=point)
                self.assertEqual(answer['text'], text)
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']), answer['steps'][-1:])

    def test_numbers_refute_a_false_limit(self):
        x = parse('x')
        for typed, point, claim in [
            ('sin(x)/x', 0, nan),
            ('sin(x)/x', 0, '1.001'),
            ('1/x', 0, oo),
            ('ln(x)', oo, '20'),
            ('sqrt(4^x+2^x)-2^x', oo, oo),
        ]:
            with self.subTest(typed=typed, claim=claim):
                self.assertFalse(agrees(parse(typed), Way(x, S(point)), S(claim)))

    def test_ends_of_the_domain_and_refusals(self):
        answer = ask('limit', 'sqrt(x)', var='x', point='0')
        self.assertEqual(
            (answer['text'], answer['warnings']),
            ('0', ['A la izquierda de 0 la función no está definida: es el límite por la derecha.']),
        )
        self.assertEqual(
            ask('limit', 'ln(x)', var='x', point='-1')['error'], 'La función no está definida cerca de x = −1.'
        )
        for typed, point, side in [('sqrt(x)/sqrt(x+1)', '-oo', ''), ('sqrt(x)*sqrt(x)/x', '0', '-')]:
            with self.subTest(typed):
                answer = ask('limit', typed, var='x', point=point, dir=side)
                self.assertIn('no está definida', answer.get('error', answer))
        self.assertFalse(ask('limit', 'x', var='x', point='0', dir='arriba')['ok'])


class LimitTools(unittest.TestCase):
    def test_the_famous_limit_is_proved(self):
        answer = ask('limits', 'sin(x)/x', sub='steps', point='0', dir='+-')
        self.assertEqual(
            titles(answer)[1:5],
            ['Comparar áreas', 'Despejar el cociente', 'Límite por la derecha', 'Límite por la izquierda'],
        )

    def test_a_function_is_one_of_x_where_x_has_a_value_already(self):
        defs = [{'name': 'x', 'params': [], 'body': '7'}, {'name': 'a', 'params': [], 'body': '2'}]
        for sub, text in [('asym', 'x=2; y=0'), ('disc', 'x=2: infinita')]:
            self.assertEqual(ask('limits', '1/(x-a)', sub=sub, defs=defs)['text'], text)

    def test_asymptotes(self):
        for typed, text in [
            ('(x^2+1)/(x-1)', 'x=1; y=x + 1'),
            ('1/(x^2-4)', 'x=-2; x=2; y=0'),
            ('sqrt(x^2+1)', 'y=x; y=-x'),
            ('atan(x)', 'y=pi/2; y=-pi/2'),
            ('x*exp(-x)', 'y=0'),
            ('x^2', 'ninguna'),
            ('ln(x)', 'x=0'),
            ('abs(x)', 'ninguna'),  # a graph is not its own asymptote
            ('x^x', 'ninguna'),
            ('atanh(x)', 'x=-1; x=1'),
            ('(1+1/x)^x', 'x=-1; y=e'),
            ('sqrt(4^x+1)-2^x', 'y=0; y=1'),
            ('x^3*(1-cos(1/x))', 'y=x/2'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('limits', typed, sub='asym')['text'], text)

    def test_poles_without_a_closed_form(self):
        for typed, poles in [('1/(x^3-3x+1)', [-1.87939, 0.3473, 1.53209]), ('1/(exp(x)-x-2)', [-1.84141, 1.14619])]:
            for sub in ('asym', 'disc'):
                with self.subTest(typed, sub=sub):
                    found = re.findall(r'x=([-\d.]+)', ask('limits', typed, sub=sub)['text'])
                    self.assertEqual([round(float(pole), 5) for pole in found], poles)

    def test_a_limit_that_is_not_found_rules_out_no_asymptote(self):
        with mock.patch('tv_side_limits.within', return_value=None):
            answer = ask('limits', '(x+1)/x', sub='asym')
        self.assertEqual((answer['text'], len(answer['warnings'])), ('no se halló ninguna', 3))

    def test_discontinuities(self):
        for typed, point, text in [
            ('(x^2-1)/(x-1)', '', 'x=1: evitable'),
            ('abs(x)/x', '0', 'x=0: de salto'),
            ('1/(x-2)^2', '', 'x=2: infinita'),
            ('sin(1/x)', '0', 'x=0: esencial'),
            ('x^2', '1', 'x=1: continua'),
            ('sqrt(x^3-3x+1)', '', 'sin discontinuidades'),
            ('x^2', '', 'sin discontinuidades'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('limits', typed, sub='disc', point=point)['text'], text)

    def test_delta_keeps_the_promise(self):
        for typed, point, epsilon in [('3x+1', 2, 0.1), ('x^2', 3, 0.01), ('1/x', 2, 0.1), ('sqrt(x)', 4, 0.01)]:
            with self.subTest(typed):
                answer = ask('limits', typed, sub='epsdelta', point=str(point), eps=str(epsilon))
                delta, f = float(answer['numeric']), parse(typed)
                x = next(iter(f.free_symbols))
                for part in (-0.999, -0.5, 0.5, 0.999):
                    self.assertLess(abs(f.subs(x, point + part * delta) - f.subs(x, point)), epsilon)
        self.assertFalse(ask('limits', 'abs(x)/x', sub='epsdelta', point='0', eps='0.1')['ok'])


class Series(unittest.TestCase):
    # Coefficients from the tables of Maclaurin series.
    def test_polynomials(self):
        for typed, point, degree, text in [
            ('ln(x)', '1', 3, '(x - 1) - (x - 1)^2/2 + (x - 1)^3/3'),
            ('tan(x)', '0', 7, 'x + x^3/3 + 2*x^5/15 + 17*x^7/315'),
            ('exp(sin(x))', '0', 6, '1 + x + x^2/2 - x^4/8 - x^5/15 - x^6/240'),
            ('asin(x)', '0', 5, 'x + x^3/6 + 3*x^5/40'),
            ('sin(x)/x', '0', 4, '1 - x^2/6 + x^4/120'),
            ('1/sin(x)', '0', 3, '1/x + x/6 + 7*x^3/360'),
            ('x^2', '1', 5, '1 + 2*(x - 1) + (x - 1)^2'),
        ]:
            with self.subTest(typed):
                answer = ask('series', typed, var='x', point=point, order=degree)
                self.assertEqual(answer['text'], text)
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))

    def test_what_has_no_polynomial(self):
        for typed in ('sqrt(x)', 'ln(x)', 'abs(x)', 'exp(1/x)'):
            with self.subTest(typed):
                self.assertIn(
                    'no tiene polinomio de Taylor', ask('series', typed, var='x', point='0', order=3)['error']
                )

    def test_long_series_close_on_the_function(self):
        answer = ask('series', 'cos(x)/(1+x^2)', var='x', point='0', order=20)
        self.assertTrue(same_value(parse(answer['text']).subs(parse('x'), parse('1/10')), parse('cos(1/10)/(1+1/100)')))


if __name__ == '__main__':
    unittest.main()
