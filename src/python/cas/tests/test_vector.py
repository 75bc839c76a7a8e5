import math
import unittest

import sympy as sp

from asking import ask
from tv_coordinates import SYSTEMS, faults_of
from tv_core import parse, sym, value_at
from tv_field_request import FieldRequest

TURN, UNIT = ['0', '2*pi'], ['0', '1']
CUSTOM = {
    'coords': ['u', 'v', 'w'],
    'scale': ['1', 'u', '1'],
    'toCart': ['u*cos(v)', 'u*sin(v)', 'w'],
    'fromCart': ['sqrt(x^2+y^2)', 'atan2(y, x)', 'z'],
}
BALL = {'volume': ['u', 'v', 'w'], 'range_u': UNIT, 'range_v': ['0', 'pi'], 'range_w': TURN}
DISC = {'type': 'polar', 'r0': '0', 'r1': '1', 't0': '0', 't1': '2*pi'}


def vector(action, system, field, **fields):
    given = {'kind': 'scalar', 'f': field} if isinstance(field, str) else {'kind': 'vector', 'F': field}
    custom = CUSTOM if system == 'custom' else {}
    return ask('vector', **{'action': action, 'system': system, 'exact': True, **given, **custom, **fields})


def sides(answer):
    return answer['data']['lhs'].get('exact'), answer['data']['rhs'].get('exact'), answer['data']['agree']


class Operators(unittest.TestCase):
    def test_systems_are_orthogonal_right_handed_and_invertible(self):
        for name in SYSTEMS:
            asked = FieldRequest({'system': name, 'action': 'identities', 'params': {'a': '2'}})
            self.assertEqual(faults_of(asked.system, asked.inverse()), [], name)

    def test_classes(self):
        vortex = ['-y/(x^2+y^2)', 'x/(x^2+y^2)', '0']
        for system, F, irrotational, conservative, solenoidal, potential in [
            ('spherical', ['k*q/r^2', '0', '0'], True, True, True, r'-\frac{kq}{r}'),
            ('cylindrical', ['0', '1/rho', '0'], True, False, True, r'\phi'),
            ('custom', ['0', '1/u', '0'], True, False, True, 'v'),
            ('cartesian', vortex, True, False, True, r'\arctan'),
            ('cartesian', ['1/x', '0', '0'], True, True, False, '|'),
            ('cartesian', ['-y/10^30', 'x/10^30', '0'], False, False, True, ''),
            ('cartesian', ['0', 'max(x-100, 0)', '0'], False, False, True, ''),
            ('polar', ['r', '0', 'r^5'], True, True, False, r'\frac{r^{2}}{2}'),
        ]:
            with self.subTest(F):
                found = vector('analyze', system, F, consts={'k': '1', 'q': '1'})['data']['classify']
                classes = found['irrotational'], found['conservative'], found['solenoidal']
                self.assertEqual(classes, (irrotational, conservative, solenoidal))
                self.assertIn(potential, found.get('potential', {}).get('latex', '').replace(' ', ''))

    def test_corners_and_poles_are_not_passed_over(self):
        for system, field, is_harmonic, said in [
            ('cartesian', 'abs(x)', False, 'por trozos'),
            ('cartesian', 'max(x,y)', False, 'por trozos'),
            ('cartesian', ['0', 'abs(x)', '0'], False, 'por trozos'),
            ('spherical', '1/r', True, 'singular donde r = 0'),
            ('cartesian', 'x*y', True, ''),
        ]:
            with self.subTest(field):
                answer = vector('analyze', system, field)
                self.assertEqual(answer['data']['classify']['harmonic'], is_harmonic)
                self.assertIn(said, ' '.join(answer['warnings']))

    def test_warnings(self):
        for system, fields, words in [
            ('cartesian', {'F': ['1/r^2', '0', '0']}, 'no es coordenada'),
            ('spherical', {'F': ['r^n', '0', '0'], 'consts': {'n': '-2'}}, 'No es solenoidal en general'),
            ('custom', {'toCart': ['u*sin(v)', 'u*cos(v)', 'w']}, 'levógiro'),
            ('custom', {'toCart': ['u+v', 'v', 'w']}, 'no es ortogonal'),
            ('custom', {'scale': ['1', '1', '1']}, 'factor de escala de v'),
        ]:
            self.assertIn(words, ' '.join(vector('analyze', system, ['1', '0', '0'], **fields)['warnings']))

    def test_directional_derivative(self):
        found = vector('directional', 'cartesian', 'x^2*y', u=['3', '4', '0'], point=['1', '2', '0'])
        self.assertAlmostEqual(found['data']['atPoint']['numeric'], 16 / 5)
        self.assertIn('vector cero', vector('directional', 'cartesian', 'x', u=['0', '0', '0'])['error'])
        self.assertFalse(vector('directional', 'polar', '1/r', u=['1', '0'], point=['0', '0'])['ok'])

    def test_values_at_a_point(self):
        undefined, split = 'no está definido allí', 'va por trozos'
        for system, field, point, values, said in [
            ('cartesian', ['x*y', 'y*z', 'z*x'], ['1', '2', '1/3'], [r'\frac{10}{3}', r'-2\,\hat{e}_{x} - \frac{1}{3}\,\hat{e}_{y} - \hat{e}_{z}'], ''),
            ('cartesian', ['x/(x^2+y^2)', 'y/(x^2+y^2)', '0'], ['0', '0', '0'], [None, None], undefined),
            ('spherical', ['k*r', '0', '0'], ['0', '0', '0'], [None, None], undefined),
            ('spherical', ['k*r', '0', '0'], ['1', 'pi/2', '0'], ['6', r'\mathbf 0'], ''),
            ('cartesian', ['abs(x)', '0', '0'], ['0', '0', '0'], [None, None], split),
        ]:
            with self.subTest(field):
                answer = vector('analyze', system, field, point=point, consts={'k': '2'})
                found = [answer['data']['results'][name].get('atPoint') for name in ('div', 'curl')]
                self.assertEqual(found, values)
                self.assertIn(said, ' '.join(answer['warnings']))
        self.assertIn('3 coordenadas', vector('analyze', 'cartesian', 'x', point=['1', '2'])['error'])

    def test_identities_hold_in_curved_coordinates(self):
        fields = {'f': 'tau^2*sigma', 'G': ['phi', '1', 'tau']}
        found = vector('identities', 'toroidal', ['sigma*phi', 'tau^2', 'sin(tau)'], **fields)
        self.assertEqual([check['ok'] for check in found['data']['checks']], [True] * 10)

    def test_cartesian_components(self):
        found = vector('cart', 'cylindrical', ['0', 'I/rho', '0'], consts={'I': '5'})['data']['F']
        at = {sym('x'): 3, sym('y'): 4}
        self.assertEqual([round(value_at(parse(text), at), 9) for text in found], [-0.8, 0.6, 0])


class Integrals(unittest.TestCase):
    def test_values(self):
        circle = {'curve': ['1', 't', '0'], 'range_t': TURN}
        sphere = {'surface': ['2', 'u', 'v'], 'range_u': ['0', 'pi'], 'range_v': TURN}
        for action, system, field, fields, value in [
            ('line', 'cylindrical', ['0', '1/rho', '0'], circle, 2 * sp.pi),
            ('line', 'cylindrical', ['0', 't', '0'], {**circle, 'consts': {'t': '3'}}, 6 * sp.pi),
            ('line', 'cylindrical', ['0', 'w', '0'], {**circle, 'consts': {'w': '3*f', 'f': '1/k', 'k': '2'}}, 3 * sp.pi),
            ('line', 'polar', '1', {**circle, 'range_t': TURN[::-1]}, 2 * sp.pi),
            ('flux', 'spherical', '1', sphere, 16 * sp.pi),
            ('flux', 'custom', ['u', '0', '0'], {'surface': ['2', 'u', 'v'], 'range_u': TURN, 'range_v': UNIT}, 8 * sp.pi),
        ]:
            with self.subTest(system):
                found = vector(action, system, field, **fields)['data'][action]
                self.assertAlmostEqual(found['numeric'], float(value))
                self.assertTrue(found['agree'])

    def test_constants_in_a_circle(self):
        found = vector('line', 'cartesian', 'w', curve=['t', '0', '0'], range_t=UNIT, consts={'w': 'f', 'f': 'w'})
        self.assertIn('Falta el valor de f', found['error'])

    def test_divergent_integral(self):
        found = vector('line', 'cartesian', '1/x', curve=['t', '0', '0'], range_t=UNIT)
        self.assertIn('diverge', found['error'])

    def test_green(self):
        for fields, value in [
            ({'region': DISC}, 3 * math.pi / 2),
            ({'region': {**DISC, 't1': 'pi/2'}}, 3 * math.pi / 8),
            ({'region': {**DISC, 'r0': '1/2'}, 'P': 'x', 'Q': 'y', 'form': 'flux'}, 3 * math.pi / 2),
            ({'region': {'type': 'x', 'a': '0', 'b': '1', 'g1': 'x^2', 'g2': 'x'}}, 9 / 35),
        ]:
            found = vector('green', 'spherical', 'r', **{'P': '-y^3', 'Q': 'x^3', **fields})['data']
            for side in (found['lhs'], found['rhs']):
                self.assertAlmostEqual(side['numeric'], value)
                self.assertTrue(side['agree'])

    def test_gauss_in_any_order_of_the_parameters(self):
        for r, t, p in ('uvw', 'vuw', 'wuv'):
            volume = [f'{r}*sin({t})*cos({p})', f'{r}*sin({t})*sin({p})', f'{r}*cos({t})']
            ranges = {f'range_{r}': UNIT, f'range_{t}': ['0', 'pi'], f'range_{p}': TURN}
            found = vector('gauss', 'cartesian', ['x', 'y', 'z'], volume=volume, **ranges)
            self.assertEqual(sides(found), (r'4 \pi', r'4 \pi', True))

    def test_singular_fields_break_the_theorems(self):
        disc = {'surface': ['u', 'v', '0'], 'range_u': UNIT, 'range_v': TURN}
        for found, value in [
            (vector('gauss', 'spherical', ['1/r^2', '0', '0'], **BALL), r'4 \pi'),
            (vector('stokes', 'cylindrical', ['0', '1/rho', '0'], **disc), r'2 \pi'),
            (vector('green', 'cartesian', 'x', P='-y/(x^2+y^2)', Q='x/(x^2+y^2)', region=DISC), r'2 \pi'),
        ]:
            self.assertEqual(sides(found), (value, '0', False))
            self.assertIn('singular donde', found['warnings'][0])
