"""Sequences, and the records of Taylor and Fourier series."""

import json
import unittest

from asking import ask, titles


def taylor(expr, point='0'):
    return json.loads(ask('taylor_info', expr, point=point, order=4, term=True)['text'])


def fourier(*pieces, kind='full', half='pi'):
    answer = ask('fourier_coeffs', L=half, kind=kind, pieces=[dict(zip(('expr', 'a', 'b'), p)) for p in pieces])
    return json.loads(answer['text']) if answer['ok'] else answer


class Sequences(unittest.TestCase):
    def test_limits_and_monotony(self):
        for term, text, move in [
            ('n/(n+1)', '1', 'Es creciente'),
            ('(1+1/n)^n', 'e', 'Es creciente'),
            ('(-1)^n/n', '0', 'No es monótona'),
            ('n^2/2^n', '0', 'Es decreciente desde n = 3'),
            ('(-1)^n', 'no existe', 'No es monótona'),
            ('n^2', 'oo', 'Es creciente'),
            ('sin(n)', 'no existe', 'No es monótona'),
            ('n^(-1/5)', '0', 'Es decreciente'),
            ('1/ln(n+1)', '0', 'Es decreciente'),
            ('n/(n+5000)', '1', 'Es creciente'),
            ('n/(n^2+10^6)', '0', 'No es monótona'),  # it turns at 1000
            ('2^n/n!', '0', 'Es decreciente'),
            ('3^n/n!', '0', 'Es decreciente desde n = 2'),
            ('sqrt(4^n+2^n)-2^n', '1/2', 'Es creciente'),
            # Doubles that agree do not tell which way it goes.
            ('((-2)^n+3^n)/((-2)^(n+1)+3^(n+1))', '1/3', 'No es monótona'),
            ('cos(pi*n^2)', 'no existe', 'No es monótona'),
            # Along the whole numbers: no limit over the reals, or none at all.
            ('sin(pi*sqrt(n^2+1))', '0', 'No es monótona'),
            ('cos(n*pi/2)', 'no existe', 'No es monótona'),
            ('sin(n)+sin(n+1)', 'no existe', 'No es monótona'),
            ('(2^n+(-3)^n)/3^n', 'no existe', 'No es monótona'),
            ('sin(sqrt(n))', 'sin decidir', 'No es monótona'),
        ]:
            with self.subTest(term):
                answer = ask('calc_lab', term, sub='sequence')
                self.assertEqual((answer['text'], titles(answer)[1]), (text, move))

    def test_equal_neighbours_are_not_said_to_grow(self):
        for term, relation in [
            ('n^2-5n', r'a_{n+1} \ge a_n\quad (n \ge 2)'),
            ('(n^2-3n+2)/n^2', r'\ge 0'),
            ('3^n/n!', r'a_{n+1} \le a_n\quad (n \ge 2)'),
            ('n^2', '> 0'),
        ]:
            with self.subTest(term):
                self.assertIn(relation, ask('calc_lab', term, sub='sequence')['steps'][1]['latex'])

    def test_bounds_hold_beyond_the_terms_that_were_tried(self):
        for term, bounds in [('n/(n+5000)', r'\le a_n \le 1'), ('(-1)^n*n', r'\inf a_n = -\infty')]:
            with self.subTest(term):
                self.assertIn(bounds, ask('calc_lab', term, sub='sequence')['steps'][2]['latex'])

    def test_an_undefined_term_is_named(self):
        self.assertIn('n = 9', ask('calc_lab', '1/(n-9)', sub='sequence')['error'])

    def test_recurrence(self):
        self.assertEqual(ask('calc_lab', 'a(n) = 2a(n-1) + 1', sub='recurrence', ics='a(1)=1')['text'], '2^n - 1')


class Taylor(unittest.TestCase):
    def test_general_term_radius_and_ends(self):
        for expr, point, term, radius, ends in [
            ('ln(x)', '1', r'\frac{\left(-1\right)^{k + 1}}{k}', 1, [False, True]),
            ('sin(x)', '0', r'\frac{\left(-1\right)^{k}}{\left(2 k + 1\right)!}\, x^{2 k + 1}', None, []),
            ('atan(x)', '0', r'\frac{\left(-1\right)^{k}}{2 k + 1}', 1, [True, True]),
            ('cos(x)^2', '0', 'x^{2 k + 2}', None, []),  # the pattern sets in after the first term
            ('sqrt(x)', '4', r'\binom{\frac{1}{2}}{k}', 4, [True, True]),
            ('1/(1-x)^2', '0', r'\left(k + 1\right)', 1, [False, False]),
        ]:
            with self.subTest(expr):
                info = taylor(expr, point)
                self.assertIn(term, info['sum'])
                self.assertEqual((info.get('radiusNum'), [end['conv'] for end in info.get('ends', [])]), (radius, ends))

    def test_a_pattern_that_breaks_late_is_no_general_term(self):
        self.assertNotIn('sum', taylor('exp(x) + x^40'))

    def test_radius_without_a_general_term(self):
        self.assertEqual(taylor('1/(1+x^2)', '1')['radius'], r'\sqrt{2}')

    def test_the_tangent_is_written_in_its_own_value(self):
        self.assertEqual(taylor('tan(x)', '1')['coeffs'][1], r'1 + \tan^{2} 1')

    def test_no_series(self):
        self.assertNotIn('no tiene serie', ask('taylor_info', 'floor(x)', point='1/2', order=3)['error'])
        self.assertIn('no tiene serie', ask('taylor_info', 'ln(x)', point='0', order=3)['error'])


class Fourier(unittest.TestCase):
    def test_a_piece_outside_the_period_is_wrapped(self):
        info = fourier(('x^2', '0', '2pi'))
        self.assertEqual((info['an'], info['bn']), (r'\frac{4}{n^{2}}', r'- \frac{4 \pi}{n}'))

    def test_special_cases(self):
        self.assertEqual(fourier(('x*sin(x)', '-pi', 'pi'))['anSpecial'], [[1, r'- \frac{1}{2}']])

    def test_inner_jumps(self):
        self.assertEqual(fourier(('sign(cos(x))', '-pi', 'pi'))['an'], r'\frac{4}{\pi n} \sin \frac{\pi n}{2}')

    def test_decimals_where_no_formula_comes(self):
        self.assertEqual(fourier(('sqrt(x)', '0', '1'), kind='cos', half='1')['a0'], '1.33333')

    def test_refusals(self):
        self.assertIn('diverge', fourier(('1/x^2', '-pi', 'pi'))['error'])
        self.assertIn('más de un periodo', fourier(('x', '-pi', '2pi'))['error'])


if __name__ == '__main__':
    unittest.main()
