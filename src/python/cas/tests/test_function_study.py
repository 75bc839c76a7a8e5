import math
import unittest

from asking import ask


def analyze(expr, a=None, b=None):
    return ask('calc_lab', expr, sub='analyze', ia=a, ib=b)


def plain(latex):
    for layout in (r'\left', r'\right', '\\ ', ' ', '&', r'\begin{aligned}', r'\end{aligned}'):
        latex = latex.replace(layout, '')
    return latex.replace(r'\infty', 'oo').replace(r'\mathbb{R}', 'R').replace(r'\cup', 'U').replace(r'\setminus', '-')


def told(answer):
    """title → formula, of all sections."""
    return {step['title']: plain(step['latex']) for section in answer['sections'] for step in section['steps']}


def marks(answer, *kinds):
    return [(one['kind'], round(one['x'], 4), round(one['y'], 4)) for one in answer['plot']['points'] if one['kind'] in kinds]


class Study(unittest.TestCase):
    def test_both_branches_of_a_pole_are_in_the_plot(self):
        for expr, f, beside in [
            ('1/(x-1)', lambda x: 1 / (x - 1), (0, 2)),
            ('exp(x)/x', lambda x: math.exp(x) / x, (-1, 1)),
            ('1/(x^2-1)', lambda x: 1 / (x * x - 1), (-2, 0, 2)),
        ]:
            plot = analyze(expr)['plot']
            (left, right), (low, high) = plot['xrange'], plot['ylimits']
            for x in beside:
                with self.subTest(expr, x=x):
                    self.assertTrue(left < x < right and low < f(x) < high)

    def test_domain_and_range(self):
        for expr, domain, values in [
            ('(x^2+1)/x', r'R-\{0\}', '(-oo,-2]U[2,oo)'),
            ('(x^2-1)/(x-1)', r'R-\{1\}', r'R-\{2\}'),
            ('sqrt(x^2-4)', '(-oo,-2]U[2,oo)', '[0,oo)'),
            ('exp(-x^2)', 'R', '(0,1]'),
            ('exp(1/x)', r'R-\{0\}', '(0,1)U(1,oo)'),
            ('ln(x-1)', '(1,oo)', 'R'),
            ('x/ln(x)', '(0,1)U(1,oo)', '(-oo,0)U[e,oo)'),
            ('exp(ln(x))', '(0,oo)', '(0,oo)'),
            ('coth(x)', r'R-\{0\}', '(-oo,-1)U(1,oo)'),
            ('1/(x^3+x+1)', r'R-\{-0.682328\}', r'R-\{0\}'),
            ('abs(x)+abs(x-1)', 'R', '[1,oo)'),
            ('ln(sin(x))', r'(0,\pi)+2\pik', '(-oo,0]'),
            ('sin(x)+cos(2x)', 'R', r'[-2,\frac{9}{8}]'),
            ('25^x-5^x', 'R', r'[-\frac{1}{4},oo)'),
            ('1/x^x', '(0,oo)', '(0,e^{e^{-1}}]'),
            ('cbrt(3^x-1)', 'R', '(-1,oo)'),
            ('cbrt((x^2-4)/x)', r'R-\{0\}', 'R'),
        ]:
            with self.subTest(expr):
                steps = told(analyze(expr))
                self.assertEqual([steps[title].split('=')[1] for title in ('Dominio', 'Rango')], [domain, values])

    def test_extrema_inflections_and_holes(self):
        for expr, wanted in [
            ('x^3', [('infl', 0, 0)]),
            ('x^4', [('min', 0, 0)]),
            ('1/x', []),
            ('cbrt(x)', [('infl', 0, 0)]),
            ('cbrt((x^2-4)/x)', [('infl', -2, 0), ('infl', -1.2203, 1.2719), ('infl', 1.2203, -1.2719), ('infl', 2, 0)]),
            ('abs(x^2-1)', [('min', -1, 0), ('max', 0, 1), ('min', 1, 0)]),
            ('x^2/x', [('hole', 0, 0)]),
            ('1e-12*(x-5000)^2', [('min', 5000, 0)]),
            ('x^x', [('hole', 0, 1), ('min', 0.3679, 0.6922)]),
            ('2^x-x^2', [('max', 0.4851, 1.1644), ('min', 3.2124, -1.0506), ('infl', 2.0575, -0.0707)]),
        ]:
            with self.subTest(expr):
                self.assertEqual(marks(analyze(expr), 'max', 'min', 'infl', 'hole'), wanted)

    def test_an_extremum_is_simplified_and_has_its_decimals(self):
        steps = told(analyze('(x+5)/(x^2-4)'))
        wanted = r'(-5-\sqrt{21},\frac{\sqrt{21}-5}{8})\\[4pt]\approx(-9.58258,-0.052178)'
        self.assertEqual(steps['Mínimo relativo'], wanted)
        self.assertEqual(told(analyze('x^2-2x'))['Mínimo relativo'], '(1,-1)')

    def test_the_second_derivative_is_reduced(self):
        for expr, wanted in [
            ('(x^2-4)/(x^2-1)', r'-\frac{6(3x^{2}+1)}{(x^{2}-1)^{3}}'),
            ('x^2*exp(x)', '(x^{2}+4x+2)e^{x}'),
            ('x^2*sin(x)', r'4x\cosx+(2-x^{2})\sinx'),
        ]:
            with self.subTest(expr):
                self.assertEqual(told(analyze(expr))['Segunda derivada'].split('=')[1], wanted)

    def test_asymptotes(self):
        for expr, wanted in [
            ('(x^2+1)/x', [{'kind': 'v', 'x': 0}, {'kind': 'o', 'm': 1, 'b': 0}]),
            ('(x^2-1)/(x-1)', []),
            ('x^x', []),
            ('exp(x+ln(x))', []),
            ('x/(exp(x)-1)+2', [{'kind': 'h', 'y': 2}, {'kind': 'o', 'm': -1, 'b': 2}]),
            ('atan(x)', [{'kind': 'h', 'y': math.pi / 2}, {'kind': 'h', 'y': -math.pi / 2}]),
        ]:
            with self.subTest(expr):
                self.assertEqual(analyze(expr)['plot']['asymptotes'], wanted)

    def test_a_cusp_has_both_branches(self):
        answer = analyze('x^(2/3)', '-1', '8')
        steps = told(answer)
        self.assertEqual((steps['Mínimo en una cúspide'], steps['Decrece']), ('(0,0)', '(-oo,0)'))
        self.assertIn('Es par', steps)
        self.assertEqual(marks(answer, 'absmax', 'absmin'), [('absmax', 8, 4), ('absmin', 0, 0)])

    def test_what_repeats_comes_in_families_of_the_least_period(self):
        self.assertEqual(told(analyze('sin(x)'))['Máximo relativo'], r'(\frac{\pi}{2}+2\pik,1)')
        self.assertEqual(told(analyze('sin(x)^2'))['Mínimo relativo'], r'(\pik,0)')
        self.assertIn('solo entre −10 y 10', analyze('x+2sin(x)')['warnings'][0])

    def test_a_bound_that_is_not_reached_is_no_extreme(self):
        for expr, a, b, wanted in [('1/(x-1)^2', '0', '3', [('absmin', 3, 0.25)]), ('x^3/x', '-1', '2', [('absmax', 2, 4)])]:
            with self.subTest(expr):
                self.assertEqual(marks(analyze(expr, a, b), 'absmax', 'absmin'), wanted)

    def test_refusals(self):
        for fields in [('floor(x)',), ('sin(1/x)',), ('sqrt(-1-x^2)',), ('x', '1'), ('x', '2', '1'), ('sin(x)', '0', '10^6')]:
            with self.subTest(fields):
                self.assertFalse(analyze(*fields)['ok'])
