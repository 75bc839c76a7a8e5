import unittest

from asking import ask


def data(sub, **fields):
    answer = ask('multivar', sub=sub, **fields)
    assert answer['ok'], answer
    return answer['data']


def squeezed(latex):
    return latex.replace(r'\left', '').replace(r'\right', '').replace('\\ ', '').replace(' ', '')


class Derivatives(unittest.TestCase):
    def test_at_a_point(self):
        found = data('deriv', f='x^2+y^2', vars=['x', 'y'], point=['1', '2'], direction=['3', '4'], spec='xx')
        self.assertEqual(squeezed(found['tangent']['plane']), 'z=2x+4y-5')
        self.assertEqual((found['directional']['value'], found['spec']['latex']), (r'\frac{22}{5}', '2'))

    def test_no_plane_at_a_corner(self):
        for f in ('abs(x)+y', 'sqrt(x^2+y^2)', 'ln(x)+y'):
            self.assertNotIn('tangent', data('deriv', f=f, vars=['x', 'y'], point=['0', '0']), f)

    def test_chain_and_jacobian(self):
        chain = data('chain', z='x*y', inner={'x': 's*t', 'y': 's+t'}, indep=['s', 't'])['chain']
        self.assertEqual([link['check'] for link in chain], [True, True])
        self.assertEqual(data('jacobian', funcs=['r*cos(theta)', 'r*sin(theta)'], vars=['r', 'theta'])['det'], 'r')
        self.assertNotIn('det', data('jacobian', funcs=['x*y'], vars=['x', 'y']))


class Extrema(unittest.TestCase):
    def test_critical_points(self):
        for f, types, complete in [
            ('x^3-3*x+y^2', ['silla', 'mínimo'], True),
            ('x*exp(-x^2-y^2)', ['mínimo', 'máximo'], True),
            ('x^3+y^2', ['degenerado'], True),
            ('x^6/6-x^2/2-x+y^2', ['mínimo'], True),  # a quintic without radicals
            ('x+y^2', [], True),
            ('(x-y)^2', [], False),
            ('x^2/2-sin(x)+y^2', [], False),
        ]:
            with self.subTest(f):
                found = data('critical', f=f, vars=['x', 'y'])
                self.assertEqual(([point['type'] for point in found['points']], found['complete']), (types, complete))

    def test_lagrange(self):
        for f, cons, names, expected in [
            ('x*y', ['x+y-10'], 'xy', [('(5,5)', 'máximo')]),
            ('x', ['y^2-x^3'], 'xy', [('(0,0)', 'singular')]),
            ('x^3+y', ['y'], 'xy', [('(0,0)', 'por decidir')]),
            ('x^2+y^2+z^2', ['x+y+z-12', 'z-x^2-y^2'], 'xyz', [('(2,2,8)', 'mínimo'), ('(-3,-3,18)', 'máximo')]),
        ]:
            with self.subTest(f):
                points = data('lagrange', f=f, cons=cons, vars=list(names))['points']
                self.assertEqual([(squeezed(point['point']), point['type']) for point in points], expected)

    def test_values_are_short(self):
        for f, cons, values in [
            ('x^2+3*x*y+2*y^2', ['x^2+y^2-1'], [r'\frac{3-\sqrt{10}}{2}'] * 2 + [r'\frac{3+\sqrt{10}}{2}'] * 2),
            ('x*y+x', ['x+y^2-3'], [r'\frac{4(13-5\sqrt{10})}{27}', r'\frac{4(13+5\sqrt{10})}{27}']),
        ]:
            with self.subTest(f):
                points = data('lagrange', f=f, cons=cons, vars=['x', 'y'])['points']
                self.assertEqual([squeezed(point['f']).replace(r'\right', '') for point in points], values)


class Limits(unittest.TestCase):
    def test_verdicts(self):
        for f, verdict, value in [
            ('x*y/(x^2+y^2)', 'no-existe', None),
            ('x^3*y/(x^6+y^2)', 'no-existe', None),
            ('x*y/(x+y)', 'no-existe', None),
            ('abs(x)/x', 'no-existe', None),
            ('sin(1/(x^2+y^2))', 'no-existe', None),
            ('x^5*y/(x^10+y^2)', 'indeterminado', None),  # every path that is tried gives 0, but not y = x⁵
            ('sqrt(-x^2-y^2)', 'indeterminado', None),
            ('x^2*y/(x^2+y^2)', 'existe', '0'),
            ('x^2*y/(x^2+x*y+y^2)', 'existe', '0'),
            ('x^2*y^2/(x^2+y^4)', 'existe', '0'),
            ('x*sin(1/y)', 'existe', '0'),
            ('(1-cos(x^2+y^2))/(x^2+y^2)^2', 'existe', r'\frac{1}{2}'),
            ('(x^2-y^2)/(x-y)', 'existe', '0'),
            ('exp(x)+y', 'existe', '1'),
            ('1/(x^2+y^2)', 'infinito', r'\infty'),
            ('sin(x*y)/x', 'existe', '0'),
        ]:
            with self.subTest(f):
                found = data('limit', f=f, point=['0', '0'])
                self.assertEqual((found['verdict'], found.get('value')), (verdict, value))

    def test_away_from_the_origin(self):
        for f, point, value in [
            ('sin(x*y)/x', '0 2', '2'),
            ('(1-cos(x*y))/x^2', '0 2', '2'),
            ('tan(x*y)/sin(x)', '0 2', '2'),
            ('(sin(x*y)+x^2)/x', '0 2', '2'),
            ('(x-1)^2*log(x)/((x-1)^2+y^2)', '1 0', '0'),
            ('sin(x*y)/x + x*sin(1/x)', '0 3', '3'),
            ('x*log(x*y)', '0 1', '0'),
            ('x*log(x*y)', '0 -1', '0'),
        ]:
            with self.subTest(f):
                found = data('limit', f=f, point=point.split())
                self.assertEqual((found['verdict'], found.get('value')), ('existe', value))


class Integrals(unittest.TestCase):
    def test_mass_of_a_ball(self):
        limits = [['rho', '0', '1'], ['phi', '0', 'pi'], ['theta', '0', '2*pi']]
        position = ['rho*sin(phi)*cos(theta)', 'rho*sin(phi)*sin(theta)', 'rho*cos(phi)']
        self.assertEqual(squeezed(data('integral', f='z^2', limits=limits, map=position)['value']), r'\frac{4\pi}{15}')

    def test_a_divergent_one_has_no_value(self):
        self.assertNotIn('value', data('integral', f='1/x^2', limits=[['y', '0', '1'], ['x', '-1', '1']], map=['x', 'y']))
