import unittest

import sympy as sp
from sympy import Abs, cos, exp, log, pi, sin, sqrt, tan

from tv_core import sym
from tv_iterated import Unsettled, exact_iterated, numeric_iterated

x, y, z = map(sym, 'xyz')


def limits_of(*rows):
    return [tuple(map(sp.sympify, row)) for row in rows]


class Iterated(unittest.TestCase):
    def test_values_by_both_roads(self):
        for f, rows, value in [
            (x * y * z, [(z, 0, 1 - x - y), (y, 0, 1 - x), (x, 0, 1)], sp.Rational(1, 720)),
            (x**2 * Abs(sin(y)), [(x, 0, 1), (y, 0, pi), (z, 0, 2 * pi)], 4 * pi / 3),
            (sp.S.One, [(y, -sqrt(1 - x**2), sqrt(1 - x**2)), (x, -1, 1)], pi),
            (x * exp(-(x**2)) / 10**20, [(x, 0, 1), (y, 2, 0)], (exp(-1) - 1) / 10**20),
            (1 / sqrt(1 - x**2), [(x, -1, 1)], pi),
            (log(x), [(x, 0, 1)], -1),
            (Abs(x - sp.Rational(1, 3)), [(x, 0, 1)], sp.Rational(5, 18)),
            (sin(x) ** 2 + cos(x) ** 2 - 1, [(x, 0, 1), (y, 0, 1)], 0),
        ]:
            with self.subTest(f):
                found = numeric_iterated(f, limits_of(*rows))
                self.assertLessEqual(abs(found.value - value), 1e-7 * abs(value))
                self.assertEqual(sp.simplify(exact_iterated(f, limits_of(*rows)) - value), 0)

    def test_narrow_peaks_are_found(self):
        for f, row, value in [
            (exp(-(x**2)), (x, -1000, 2000), sqrt(pi)),
            (1 + exp(-((1000 * x - 300) ** 2)), (x, 0, 1), 1 + sqrt(pi) / 1000),
        ]:
            self.assertAlmostEqual(numeric_iterated(f, limits_of(row)).value, float(value))

    def test_no_number_where_there_is_none(self):
        for f, rows in [
            (1 / x, [(x, 0, 1)]),
            (1 / x, [(x, -1, 1)]),
            (1 / (x - sp.Rational(3, 10)), [(x, 0, 1)]),
            (tan(x), [(x, 0, pi)]),
            (sqrt(x), [(x, -1, 1)]),
            (1 / (x**2 + y**2), [(x, -1, 1), (y, -1, 1)]),
            (exp(-(x**2) - y**2), [(x, -(10**5), 10**5), (y, -(10**5), 10**5)]),  # π, but no node sees it
        ]:
            with self.subTest(f), self.assertRaises(Unsettled):
                numeric_iterated(f, limits_of(*rows))
