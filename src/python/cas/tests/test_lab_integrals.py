"""The calculus lab's integrals, Riemann sums, areas and volumes, against values from tables and from geometry."""

import unittest
from math import e, pi, sqrt

from asking import ask


def lab(sub, expr, lower=None, upper=None, **fields):
    return ask('calc_lab', expr, sub=sub, lower=lower, upper=upper, **fields)


class LabTest(unittest.TestCase):
    def assert_exact(self, answer, expected):
        self.assertAlmostEqual(float(answer.get('numeric') or answer['error']), expected, delta=1e-9 * abs(expected))
        self.assertNotIn('.', answer['text'])
        self.assertTrue(answer['steps'])


class Integrals(LabTest):
    def test_the_technique_is_named(self):
        for f, technique in [
            ('2x*(x^2+1)^5', 'Sustitución'),
            ('x^2*exp(x)', 'Por partes (tabular)'),
            ('x^2*ln(x)', 'Por partes (LIATE)'),
            ('exp(x)*sin(x)', 'Por partes (cíclica)'),
            ('(x^2+7)/(x*(x-1)^2)', 'Fracciones parciales, caso 2: factor lineal repetido'),
            ('1/(x^2*sqrt(x^2-9))', 'Sustitución trigonométrica'),
            ('1/(2+cos(x))', 'Sustitución de Weierstrass'),
            ('sin(x)^3*cos(x)^2', 'Potencias trigonométricas'),
        ]:
            with self.subTest(f):
                self.assertEqual(lab('int_tech', f)['technique'][0], technique)

    def test_partial_fractions(self):
        self.assertEqual(lab('partial', '(5x-4)/(x^2-x-2)')['text'], '3/(x + 1) + 2/(x - 2)')
        self.assertEqual(lab('partial', '1/(x^2(x+1))')['text'], '1/(x + 1) - 1/x + x^(-2)')
        self.assertIn('log(x^2 + x + 1)/6', lab('partial', '1/(x^3-1)', integrate=True)['text'])
        self.assertIn('cociente de polinomios', lab('partial', 'sin(x)/x')['error'])

    def test_the_area_is_told_apart_from_the_integral(self):
        answer = lab('int_definite', 'x^3', '-2', '2')
        self.assertEqual((answer['text'], answer['sections'][1]['steps'][-1]['latex']), ('0', 'A = 8'))

    def test_improper(self):
        answer = lab('improper', '1/x^2', '-1', '1')
        self.assertEqual((answer['text'], answer['plot']['asymptotes']), ('diverge', [{'kind': 'v', 'x': 0}]))
        self.assertEqual(lab('improper', '1/(1+x^2)', '-oo', 'oo')['text'], 'pi')

    def test_applications(self):
        self.assert_exact(lab('int_apply', 'sin(x)', '0', 'pi', kind='mean'), 2 / pi)
        self.assert_exact(lab('int_apply', 'x^(3/2)', '0', '4', kind='arc'), 8 * (10 * sqrt(10) - 1) / 27)
        self.assertEqual(lab('int_apply', 'sqrt(x)', '0', '4', kind='centroid')['text'], '(12/5, 3/4)')
        self.assertEqual(lab('int_apply', '-x', '0', '3', kind='centroid')['text'], '(2, -1)')
        self.assertFalse(lab('int_apply', 'ln(x)', '-2', '-1', kind='arc')['ok'])
        self.assertEqual(lab('int_apply', 'x^x', '1', '2', kind='arc')['text'], '3.2061246984')
        steep = lab('int_apply', 'e^(2x)', '0', '5', kind='arc')
        self.assertGreater(steep['plot']['yrange'][1], 22000)  # both ends of the arc are seen

    def test_riemann_sums(self):
        for kind, f, closed, limit in [
            ('right', 'x^2', r'\frac{\left(n + 1\right) \left(2 n + 1\right)}{6 n^{2}}', 1 / 3),
            ('simpson', 'x^4', r'\frac{3 n^{4} + 2}{15 n^{4}}', 1 / 5),
            ('left', 'exp(x)', r'\frac{e - 1}{n \left(e^{\frac{1}{n}} - 1\right)}', e - 1),
        ]:
            with self.subTest(kind):
                answer = lab('riemann', f, '0', '1', kind=kind)
                self.assertIn(closed, answer['latex'])
                self.assert_exact(answer, limit)
        self.assertIn('no está acotada', lab('riemann', '1/sqrt(x)', '0', '1', kind='right')['error'])


class Solids(LabTest):
    def test_areas(self):
        for f, g, ends, var, area in [
            ('x', 'x^2', (), 'x', 1 / 6),
            ('x^3', 'x', (), 'x', 1 / 2),  # two lobes
            ('sin(x)', 'cos(x)', ('0', 'pi'), 'x', 2 * sqrt(2)),
            ('y^2', 'y+2', (), 'y', 9 / 2),
            ('sqrt(1-x^2)', '', (), 'x', pi / 2),
            ('sqrt(x)', '', ('', '4'), 'x', 16 / 3),  # from the axis on
        ]:
            with self.subTest(f):
                self.assert_exact(lab('area', f, *ends, expr2=g, var=var), area)
        self.assertEqual(lab('area', '1/x', '-1', '1')['text'], 'diverge')
        self.assertIn('escribe los límites', lab('area', 'sin(x)')['error'])
        self.assertEqual(lab('area', '4-x^2', '', '3')['error'], 'Escribe el límite a.')

    def test_washers_and_shells_agree_about_any_axis(self):
        for f, g, ends, var, axis, volume in [
            ('x', 'x^2', (), 'x', 'x=0', pi / 6),
            ('x', '', ('-1', '1'), 'x', 'y=0', 2 * pi / 3),
            ('2', '-1', ('0', '1'), 'x', 'y=0', 4 * pi),  # the axis runs through the region
            ('1-x^2', '', (), 'x', 'x=0', pi / 2),  # its halves sweep the same solid
            ('x^3', '', ('-1', '2'), 'x', 'x=0', 66 * pi / 5),  # these do not
            ('sqrt(x)', '', ('0', '4'), 'x', 'x=4', 256 * pi / 15),
            ('y^2', 'y+2', (), 'y', 'y=-1', 27 * pi / 2),
        ]:
            for method in ('washers', 'shells'):
                with self.subTest(f, method=method):
                    self.assert_exact(lab('volume', f, *ends, expr2=g, var=var, axis=axis, method=method), volume)

    def test_a_border_that_jumps_is_not_cut_the_other_way(self):
        self.assertIn('usa discos', lab('volume', 'sign(x)+2', '-1', '1', axis='y=0', method='shells')['error'])
        self.assertIn('saltos', lab('int_apply', 'floor(x)', '0', '2', kind='arc')['error'])

    def test_the_other_methods(self):
        self.assert_exact(lab('volume', 'x', expr2='x^2', axis='y=x', method='oblique'), pi * sqrt(2) / 60)
        self.assert_exact(lab('volume', 'sqrt(4-x^2)', '-2', '2', axis='y=0', method='surface'), 16 * pi)
        circle = {'expr2': '-sqrt(1-x^2)', 'method': 'sections'}
        self.assert_exact(lab('volume', 'sqrt(1-x^2)', shape='semicircle', **circle), 2 * pi / 3)
        self.assertIn('atraviesa', lab('volume', '1', '0', '2', axis='y=x', method='oblique')['error'])


if __name__ == '__main__':
    unittest.main()
