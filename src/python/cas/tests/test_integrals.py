import unittest

import sympy as sp
from asking import ask, titles
from tv_core import parse, same_value, sym
from tv_improper import oscillates, quad, singular_points
from tv_primitives import differentiates_back
from tv_quadrature import numeric_integral


class Antiderivatives(unittest.TestCase):
    PARTS = ['Hallar du y v', 'Integración por partes']
    BOARD = [
        ('3x^2+4/x', 'x^3 + 4*log(Abs(x))', ['Separar la integral', 'Integrales inmediatas']),
        (
            'x*e^(x^2)',
            'exp(x^2)/2',
            ['Cambio de variable', 'Escribir todo en u', 'Integral inmediata', 'Deshacer el cambio'],
        ),
        ('x*ln(x)', 'x^2*log(x)/2 - x^2/4', ['Elegir u y dv', *PARTS, 'Integral inmediata']),
        (
            'x^2*sin(x)',
            '2*x*sin(x) + (2 - x^2)*cos(x)',
            ['Elegir u y dv (1.ª vez)', *PARTS, 'Elegir u y dv (2.ª vez)', *PARTS, 'Integral inmediata', 'Simplificar'],
        ),
        (
            '(5x-4)/(x^2-x-2)',
            '2*log(Abs(x - 2)) + 3*log(Abs(x + 1))',
            [
                'Factorizar el denominador',
                'Plantear las fracciones',
                'Quitar denominadores',
                'Hallar A y B',
                'Integrar cada fracción',
            ],
        ),
        (
            'sin(x)^3*cos(x)^2',
            'cos(x)^5/5 - cos(x)^3/3',
            [
                'Separar un seno',
                'Cambio de variable',
                'Escribir todo en u',
                'Integrar el polinomio',
                'Deshacer el cambio',
            ],
        ),
        (
            '(2x+5)/(x^2+2x+5)',
            'log(x^2 + 2*x + 5) + 3*atan((x + 1)/2)/2',
            ['Separar el numerador', 'Primera parte', 'Completar el cuadrado', 'Segunda parte', 'Sumar las dos partes'],
        ),
        ('e^(-x^2)', 'sqrt(pi)*erf(x)/2', ['Sin primitiva elemental']),
    ]

    def test_derivations_of_the_classroom(self):
        for typed, text, moves in self.BOARD:
            with self.subTest(typed):
                answer = ask('integrate', typed, var='x')
                self.assertEqual((answer['text'], titles(answer)), (text, moves))
                self.assertTrue(answer['latex'].endswith('+ C'))

    def test_every_technique_differentiates_back(self):
        x = sym('x')
        for typed in '''1/(x^2+4) 1/(x^2-4) ln(x) atan(x) e^x*sin(x) x^3*e^x tan(x) sec(x)^3 tan(x)^3 sin(x)^4 sin(2x)*cos(3x) x*sin(x)^2 1/(1+e^x)
                x*sqrt(x+1) sqrt(4-x^2) sqrt(x^2+1) 1/(x^2+1)^2 x^3/(x^2+1) (x+1)/sqrt(x) 1/(x*ln(x)) e^sqrt(x) cos(ln(x)) x*atan(x) 1/(sin(x)+cos(x))
                1/(1+sin(x)^2) x^4/(x^4-1) 1/(x^3+1) ln(x)^2 2^x*x 1/(x^2-2x-1) x^5*e^(x^2) 1/(x*sqrt(x^2-1)) x*abs(x) 1/x^3 (2x+3)^5 x^n sin(x)/x'''.split():
            with self.subTest(typed):
                answer = ask('integrate', typed, var='x')
                self.assertTrue(same_value(sp.diff(parse(answer['text']), x), parse(typed)), answer.get('text'))
                self.assertTrue(1 <= len(answer['steps']) <= 9)

    def test_forms_of_the_textbook(self):
        for typed, expected, first, warnings in [
            ('2x*(x^2+1)^5', '(x^2+1)^6/6', 'Cambio de variable', []),
            ('e^(2x)*sin(3x)', 'e^(2x)*(2sin(3x)-3cos(3x))/13', 'Elegir u y dv (1.ª vez)', []),
            ('2^x*cos(x)', '2^x*(sin(x)+ln(2)*cos(x))/(1+ln(2)^2)', 'Elegir u y dv (1.ª vez)', []),
            ('5*tan(x)^3*sec(x)', '5/(3cos(x)^3)-5/cos(x)', 'Pasar a senos y cosenos', []),
            ('1/(1+tan(x))', 'x/2+ln(abs(sin(x)+cos(x)))/2', 'Cambio de variable', []),
            ('sin(3x)^2*cos(6x)', 'sin(6x)/12-x/4-sin(12x)/48', 'Producto a suma', []),
            ('1/(x*(x^7+1))', 'ln(abs(x))-ln(abs(x^7+1))/7', 'Cambio de variable', []),
            ('1/(x*sqrt(x+1))', 'ln(abs((sqrt(x+1)-1)/(sqrt(x+1)+1)))', 'Cambio de variable', []),
            ('1/(sqrt(x)+cbrt(x))', '2sqrt(x)-3cbrt(x)+6x^(1/6)-6ln(1+x^(1/6))', 'Cambio de variable', []),
            ('1/(1+cbrt(x))', '3x^(2/3)/2-3cbrt(x)+3ln(abs(1+cbrt(x)))', 'Cambio de variable', []),
            ('1/(x^2*sqrt(x^2-9))', 'sqrt(x^2-9)/(9x)', 'Cambio trigonométrico', []),
            ('sqrt(2x-x^2)', '((x-1)*sqrt(2x-x^2)+asin(x-1))/2', 'Completar el cuadrado', []),
            ('abs(x)', 'x*abs(x)/2', 'Si x > 0', []),
            ('sqrt(x^2+a^2)', '(x*sqrt(x^2+a^2)+a^2*ln(x+sqrt(x^2+a^2)))/2', 'Cambio trigonométrico', []),
            (
                'sqrt(a^2-x^2)',
                '(x*sqrt(a^2-x^2)+a^2*asin(x/a))/2',
                'Cambio trigonométrico',
                ['La primitiva vale si a > 0.'],
            ),
            (
                '1/(x^2-4x+k)',
                'atan((x-2)/sqrt(k-4))/sqrt(k-4)',
                'Discriminante',
                [
                    'La primitiva vale si k > 4. Si k < 4, es (ln(abs(−x + √(4 − k) + 2)) − ln(abs(x + √(4 − k) − 2)))'
                    '/(2·√(4 − k)) + C. Si k = 4, es −1/(x − 2) + C.'
                ],
            ),
            (
                'x^2/(x^2-6x+k)',
                'x+3ln(x^2-6x+k)+(18-k)*atan((x-3)/sqrt(k-9))/sqrt(k-9)',
                'Dividir los polinomios',
                [
                    'La primitiva vale si k > 9. Si k < 9, es x + 3ln|k + x² − 6x| + (18 − k)·(ln(abs(−x + √(9 − k) + 3)) '
                    '− ln(abs(x + √(9 − k) − 3)))/(2·√(9 − k)) + C. Si k = 9, es x + 6ln|x − 3| − 9/(x − 3) + C.'
                ],
            ),
            (
                '1/(x^2-4x+k)^2',
                '(x-2)/(2(k-4)*(x^2-4x+k))+ln(abs((x-2+sqrt(4-k))/(x-2-sqrt(4-k))))/(4(4-k)^(3/2))',
                'Sin método de clase',
                ['La primitiva vale si k < 4. Si k = 4, es −1/(3(x − 2)³) + C.'],
            ),
            ('x^n', 'x^(n+1)/(n+1)', 'Integral inmediata', ['La primitiva vale si n ≠ −1. Si n = −1, es ln|x| + C.']),
        ]:
            with self.subTest(typed):
                answer = ask('integrate', typed, var='x')
                self.assertTrue(same_value(parse(answer['text']), parse(expected)), answer['text'])
                self.assertEqual((titles(answer)[0], answer['warnings']), (first, warnings))

    def test_each_piece_of_the_domain_has_its_primitive(self):
        """At 30 digits, also beyond and between the corners."""
        x = sym('x')
        for typed in (
            'abs(x^2-9x+20) max(x,12) sqrt(abs(x-12)) 1/abs(x+8) abs(x+12)*sin(x) x*sign(x-30) abs(x-12)/x sqrt(x^2-60x+900) (x^2)^(1/4) '
            'ln(abs(x-1)) 1/(x^2-2)^2 x^2/(x^2-3x-1)^2 1/(2-sin(2x)) 1/(3+cos(4x)) sin(2x)/(1+sin(x)^2) sin(2x)*e^(sin(x)^2) '
            'sqrt(tan(x))/cos(x)^2 cos(x)^3/sqrt(sin(x)) cos(sqrt(x)) sin(sqrt(x))/sqrt(x) cos(2x)/x^3'
        ).split():
            with self.subTest(typed):
                f, F = (parse(text) for text in (typed, ask('integrate', typed, var='x')['text']))
                for point in map(sp.Rational, '-40 -13 -7.3 -3.1 -0.4 0.3 1.2 2.6 4.4 7.7 11.2 19 31.5'.split()):
                    height = f.subs(x, point).evalf(30)
                    if height.is_real:
                        ends = (F.subs(x, point + side * sp.Rational(1, 10**8)).evalf(40) for side in (1, -1))
                        slope = sp.Add(*(side * end for side, end in zip((1, -1), ends))) * 10**8 / 2
                        self.assertLess(abs(slope - height), 1e-9 * max(1, abs(height)), point)

    def test_a_primitive_of_half_the_domain_is_none(self):
        ask('ping')  # in radians, whatever was asked before
        f, x = parse('1/(x*sqrt(x^2-1))'), sym('x')
        self.assertFalse(differentiates_back(parse('acos(1/x)'), f, x))
        self.assertTrue(differentiates_back(parse('atan(sqrt(x^2-1))'), f, x))

    def test_a_leap_is_told(self):
        """Of a primitive where the function goes on: F(2π) − F(0) would be 0."""
        for typed, leaps in [('1/(2+cos(x))', True), ('1/(1+cos(x))', False), ('1/(1+sin(x))', False), ('tan(x)^2', False)]:
            with self.subTest(typed):
                self.assertEqual('salta' in ''.join(ask('integrate', typed, var='x')['warnings']), leaps)

    def test_no_primitive_is_invented(self):
        self.assertFalse(ask('integrate', 'sqrt(tan(x))*x', var='x')['ok'])


class DefiniteIntegrals(unittest.TestCase):
    def test_values(self):
        for typed, a, b, text in [
            ('sin(x)^2', '0', 'pi', 'pi/2'),
            ('x^2', '1', '0', '-1/3'),
            ('x^2', '0', 'a', 'a^3/3'),
            ('e^(-2x)', '0', 'oo', '1/2'),
            ('1/sqrt(x)', '0', '1', '2'),
            ('1/(1+x^2)', '-oo', 'oo', 'pi'),
            ('e^(-x^2)', '-oo', 'oo', 'sqrt(pi)'),
            ('ln(x)', '0', '1', '-1'),
            ('sin(x)/x', '0', 'oo', 'pi/2'),
            ('cbrt(x)', '-1', '1', '0'),
            ('1/cbrt(x)', '-1', '8', '9/2'),
            ('abs(x)', '-1', '2', '5/2'),
            ('abs(x)', '2', '-1', '-5/2'),
            ('sin(x)/(1+x^2)', '-1', '1', '0'),
            ('1/(x^2-1)', '2', 'oo', 'log(3)/2'),
            ('10^7/x', '1', '3', '10000000*log(3)'),  # not the logarithm of a number with millions of digits
            ('sqrt(1+(x^2-1/(4x^2))^2)', '1', '2', '59/24'),  # the length of x³/3 + 1/(4x)
            ('e^(-x)', 'oo', '0', '-1'),
            ('(x-1)^(-2/3)', '0', '3', '3 + 3*2^(1/3)'),
            ('sin(x)/x', '-1', '1', '2*Si(1)'),
            ('1/(x*sqrt(x^2-1))', '-2', '-1', '-pi/3'),
            ('1/(x*ln(x)^2)', '2', 'oo', '1/log(2)'),
            ('sin(x)', '0', '1000000', '1 - cos(1000000)'),
            ('floor(x)', '0', '3', '3'),
            ('max(x,1)', '0', '2', '5/2'),
            ('x + Piecewise((x^2, x < 1), (2x-1, x > 1))', '0', '2', '13/3'),  # nothing at 1
            ('sqrt(1+cos(2x))', '0', 'pi', '2*sqrt(2)'),  # √2·|cos x|
            ('sqrt((1+cos(x))^2+sin(x)^2)', '0', '2pi', '8'),  # the length of a cardioid
            ('1/(2+cos(x))', '0', '2pi', '2*sqrt(3)*pi/3'),  # its primitive jumps at π
            ('1/(2-sin(2x))', '0', 'pi', 'sqrt(3)*pi/3'),
            ('(1+sin(x))/x^2', '1', 'oo', '-Ci(1) + sin(1) + 1'),
            ('sqrt(1+x^2/(4-x^2))', '-2', '2', '2*pi'),  # the length of a half circle
        ]:
            with self.subTest(typed=typed, a=a, b=b):
                self.assertEqual(ask('integrate', typed, var='x', lower=a, upper=b)['text'], text)

    def test_divergence(self):
        for typed, a, b in [
            ('1/x^2', '-1', '1'),
            ('1/x', '-1', '1'),
            ('1/x', '1', 'oo'),
            ('tan(x)', '0', 'pi'),
            ('sin(x)', '0', 'oo'),
            ('2+cos(x)', '0', 'oo'),
            ('abs(x)', '0', 'oo'),
            ('e^x*sin(x)', '0', 'oo'),
            ('1/sqrt(x^2+sin(x)^2+1)', '0', 'oo'),
            ('e^(-x)/(x-60)', '0', 'oo'),  # its pole is too faint for numbers
        ]:
            with self.subTest(typed=typed, a=a, b=b):
                answer = ask('integrate', typed, var='x', lower=a, upper=b)
                self.assertEqual((answer['text'], answer['numeric']), ('diverge', False))
                self.assertTrue(answer['steps'][-1]['latex'].endswith(answer['latex']))

    def test_barrow_on_the_board(self):
        answer = ask('integrate', 'sin(x)^2', var='x', lower='0', upper='pi')
        self.assertEqual(titles(answer), ['Ángulo doble', 'Hallar una primitiva', 'Regla de Barrow'])
        answer = ask('integrate', 'e^(-2x)', var='x', lower='0', upper='oo')
        self.assertEqual(titles(answer), ['Escribir como límite', 'Regla de Barrow', 'Calcular el límite'])
        answer = ask('integrate', '(x-1)^(-2/3)', var='x', lower='0', upper='3')
        self.assertTrue(answer['steps'][0]['latex'].endswith(r'= \infty'))

    def test_without_closed_form(self):
        answer = ask('integrate', 'x^x', var='x', lower='1', upper='2')
        self.assertAlmostEqual(float(answer['numeric']), 2.0504462345, places=9)
        self.assertIn('No encontré una forma cerrada', answer['warnings'][0])
        answer = ask('integrate', 'ln(1+x)/(1+x^2)/10^12', var='x', lower='0', upper='1')
        self.assertAlmostEqual(float(answer['text']) * 1e12, float(sp.pi * sp.log(2) / 8), places=11)
        # By the Fresnel integral on the three stretches between its corners.
        answer = ask('integrate', 'abs(sin(x^2))', var='x', lower='0', upper='3')
        self.assertAlmostEqual(float(answer['numeric']), 1.70241001652402, places=11)
        answer = ask('integrate', 'e^(-x^4-x)', var='x', lower='-oo', upper='oo')
        self.assertAlmostEqual(float(answer['numeric']), 2.1386950269663, places=11)  # by QUADPACK

    def test_refusals(self):
        self.assertIn('valores reales', ask('integrate', 'sqrt(x)', var='x', lower='-1', upper='1')['error'])
        self.assertIn('valores reales', ask('integrate', 'sqrt(100-x)', var='x', lower='0', upper='oo')['error'])
        # Its root is real nowhere there, though the cosine is.
        self.assertIn('valores reales', ask('integrate', 'cos(sqrt(-x))', var='x', lower='1', upper='oo')['error'])
        self.assertFalse(ask('integrate', 'x', var='x', lower='1')['ok'])


class ImproperTools(unittest.TestCase):
    def test_singular_points_in_order(self):
        x = sym('x')
        self.assertEqual(singular_points(parse('1/((x-1)(x+1)x)'), x, sp.Integer(2), sp.Integer(-2)), [-1, 0, 1])
        self.assertEqual(singular_points(parse('x^2'), x, sp.Integer(0), sp.Integer(1)), [])

    def test_numerical_value(self):
        self.assertAlmostEqual(
            float(quad(parse('x^x'), sym('x'), sp.Integer(1), sp.Integer(2))), 2.0504462345, places=9
        )

    def test_numbers_find_narrow_peaks_and_settle_on_nothing_divergent(self):
        for typed, a, b, value in [
            ('e^(-(x-500)^2)', '-oo', 'oo', sp.sqrt(sp.pi)),
            ('e^(-x^2)', '0', '10^6', sp.sqrt(sp.pi) / 2),
            ('(1-x)^(-2/3)', '0', '1', 3),
            ('1/x', '-1', '1', None),
            ('1/x', '1', 'oo', None),
            ('x/(1+x^2)', '-oo', 'oo', None),
        ]:
            with self.subTest(typed=typed, a=a):
                found = numeric_integral(parse(typed), sym('x'), parse(a), parse(b))
                self.assertAlmostEqual(found, value and float(value), places=8)

    def test_oscillating_limits(self):
        answer = oscillates(sp.AccumBounds(-1, 1), r'\sin x')
        self.assertEqual(
            (answer['text'], answer['numeric'], answer['warnings']),
            ('undefined', False, ['El límite no existe: la función oscila entre -1 y 1.']),
        )
        self.assertIsNone(oscillates(sp.Integer(1), ''))


if __name__ == '__main__':
    unittest.main()
