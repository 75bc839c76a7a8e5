import unittest

from asking import ask, titles


def analysis(sub, expr, **fields):
    return ask('complex_an', expr, sub=sub, **fields)


class CauchyRiemann(unittest.TestCase):
    def test_derivatives(self):
        for expr, var, expected in [
            ('exp(z)', 'z', 'exp(z)'),
            ('z^2', '', '2*z'),
            ('w^3', 'w', '3*w^2'),
            ('1/z', 'z', '-1/z^2'),
            ('x^2-y^2, 2x*y', 'z', '2*z'),
        ]:
            with self.subTest(expr):
                answer = analysis('cr', expr, var=var)
                self.assertEqual((answer['text'], answer['warnings']), (expected, []))
                self.assertEqual(titles(answer)[-1], 'Holomorfa')

    def test_where_there_is_no_derivative(self):
        for expr, where in [('x, -y', r'\varnothing'), ('conj(z)', r'\varnothing'), ('x^2+y^2, 0', '(x, y) = (0, 0)')]:
            with self.subTest(expr):
                answer = analysis('cr', expr)
                self.assertEqual(answer['text'], 'no holomorfa')
                self.assertEqual(answer['latex'], r'\text{no es holomorfa; C-R solo en } ' + where)
        self.assertEqual(analysis('cr', 'a*z')['error'], 'Usa solo x, y (o la variable compleja z).')

    def test_harmonic_conjugates(self):
        answer = analysis('harmonic', 'x^2 - y^2')
        self.assertEqual(answer['latex'], r'v = 2 x y + C,\quad f(z) = z^{2}')
        self.assertEqual(
            titles(answer),
            ['Laplaciano', 'Integrar v_y = u_x', 'Usar v_x = −u_y', 'Armónica conjugada', 'Función holomorfa'],
        )
        self.assertEqual(analysis('harmonic', 'exp(x)*cos(y)')['text'], 'exp(x)*sin(y)')
        self.assertEqual(analysis('harmonic', 'x^2 + y^2')['text'], 'no armónica')


class Singularities(unittest.TestCase):
    def test_kinds(self):
        for expr, expected in [
            ('1/(z^2+1)', '{i: polo simple, -i: polo simple}'),
            ('sin(z)/z', '{0: evitable}'),
            ('exp(1/z)', '{0: esencial}'),
            ('z/sin(z)', '{pi*n: polo simple, 0: evitable}'),
            ('z^2', '{}'),
        ]:
            with self.subTest(expr):
                self.assertEqual(analysis('singularities', expr)['text'], expected)

    def test_residues_and_integrals(self):
        for sub, expr, fields, expected in [
            ('residue', 'exp(z)/z^3', {'point': '0'}, '1/2'),
            ('residue', 'exp(1/z)', {'point': '0'}, '1'),
            ('residue', '1/(z^2+1)', {'point': 'i'}, '-i/2'),
            ('contour', 'exp(z)/(z*(z-3))', {'r': '1'}, '-2*i*pi/3'),
            ('contour', 'tan(z)', {'r': '2'}, '-4*i*pi'),
            ('contour', 'z^2', {}, '0'),
        ]:
            with self.subTest(f'{sub} {expr}'):
                answer = analysis(sub, expr, **fields)
                self.assertEqual((answer['text'], answer['warnings']), (expected, []))
        self.assertIn('está sobre el contorno', analysis('contour', '1/(z-1)', r='1')['error'])

    def test_laurent(self):
        answer = analysis('laurent', '1/(z*(z-1))', order=2)
        self.assertEqual(answer['text'], '-z^2 - z - 1 - 1/z')
        self.assertEqual(answer['steps'][0]['latex'], r'0 < \left|z\right| < 1')


if __name__ == '__main__':
    unittest.main()
