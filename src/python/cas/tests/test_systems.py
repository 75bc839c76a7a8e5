import unittest

from asking import ask

from tv_core import parse, split_top, sym, value_at


class Systems(unittest.TestCase):
    def test_linear_and_not(self):
        for typed, expected in [
            ('2x + 3y = 7, x - y = 1', '{x = 2, y = 1}'),
            ('3x + 2y = 12, 5x - 3y = 1', '{x = 2, y = 3}'),
            ('x + y + z = 6, 2x - y + z = 3, x + 2y - z = 2', '{x = 1, y = 2, z = 3}'),
            ('x + y = 2, 2x + 2y = 5', '{}'),
            ('Q = a - b*P, Q = c + d*P', 'si b + d != 0: {P = (a - c)/(b + d), Q = (a*d + b*c)/(b + d)}'),
            ('x + y = 2, 2x + 2y = 4', '{x = 2 - y}'),
            ('x^2 + y^2 = 25, x + y = 7', '{(x = 3, y = 4), (x = 4, y = 3)}'),
            ('2^x = 8, x + y = 5', '{x = 3, y = 2}'),
            ('ln(6)*x + y = 1, (ln(2)+ln(3))*x + y = 2', '{}'),  # a pivot that is 0 in disguise
            ('(x^2-1)/(x-1) = y, x + y = 3', '{}'),
            ('x*y = 0, x*(y-1) = 0', '{x = 0}'),
            ('x^2 + y^2 = 25, x - y = 1, x > 0', '{x = 4, y = 3}'),
            ('2^x + 3^y = 7, 2^(x+1) - 3^(y+1) = -1', '{x = 2, y = 1}'),
            ('2^x*4^y = 8, 3^(x-y) = 27', '{x = 3, y = 0}'),
            ('log(x,2) + log(y,4) = 4, log(x,4) + log(y,2) = 5', '{x = 4, y = 16}'),
            ('log(x,10) + log(y,10) = 3, x - y = 90', '{x = 100, y = 10}'),  # not (−10, −100)
            ('log(y-18,x) = 2, log(x+3,y) = 1/2', '{x = 3/2, y = 81/4}'),
            ('cbrt(x) + cbrt(y) = 1, x + y = 19', '{(x = -8, y = 27), (x = 27, y = -8)}'),
            ('C = 1000, M = 1210, n = 2, M = C*(1+r)^n', '{(n = 2, r = 1/10, C = 1000, M = 1210), (n = 2, r = -21/10, C = 1000, M = 1210)}'),
            ('a = 2, b = 3, c = a^b', '{a = 2, b = 3, c = 8}'),
            (
                'a*x + y = 1, x + a*y = 1',
                'si a != -1, a != 1: {x = 1/(a + 1), y = 1/(a + 1)}; si a = -1: {}; si a = 1: {x = 1 - y}',
            ),
            ('x + y = 1, x - y = 3, 2x + m*y = 1', 'si m != 3: {}; si m = 3: {x = 2, y = -1}'),
            (
                'a*x + y = b, x + y = 1',
                'si a != 1: {x = (b - 1)/(a - 1), y = (a - b)/(a - 1)}; si a = 1, b != 1: {}; si a = 1, b = 1: {x = 1 - y}',
            ),
            (
                'a*x + y = 1, a*y - x = 0',
                '{x = a/(a^2 + 1), y = 1/(a^2 + 1)}',
            ),  # a pivot is 0 at a = 0, and nothing happens
        ]:
            with self.subTest(typed):
                answer = ask('solve', typed)
                self.assertEqual(answer['text'], expected)
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])

    def test_one_letter_of_a_system(self):
        for typed, letter, expected in [
            ('x + y = 3, x - y = 1', 'y', '{y = 1, x = 2}'),
            ('D = 100 - 2*P, S = 20 + 3*P, D = S', 'P', '{P = 16, D = 68, S = 68}'),
            ('v = u + 2*t, x = 3*t', 't', '{t = -(u - v)/2, x = -3*(u - v)/2}'),
            ('x^2 = 4, x^3 = 8', 'x', '{2}'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('solve', typed, var=letter)['text'], expected)

    def test_every_solution_fulfils_every_equation(self):
        for typed, count in [
            ('x^2 + x*y = 10, y^2 + x*y = 15', 2),
            ('x^2 + y^2 = 5, x*y = 2', 4),
            ('x^2 - y^2 = 7, x^2 + y^2 = 25', 4),
            ('y = x^2 - 3, x*y = 2', 2),
            ('x^3 + y^3 = 35, x^2*y + x*y^2 = 30', 2),
            ('2^(x+y) = 32, 2^x + 2^y = 12', 2),
        ]:
            with self.subTest(typed):
                found = split_top(ask('solve', typed)['text'][1:-1])
                self.assertEqual(len(found), count)
                for solution in found:
                    values = {
                        sym(name.strip()): value_at(parse(value), {})
                        for name, value in (part.split('=') for part in split_top(solution[1:-1]))
                    }
                    for equation in map(parse, split_top(typed)):
                        self.assertAlmostEqual(value_at(equation.lhs - equation.rhs, values), 0, 9)

    def test_exceptions_that_are_not_studied_are_named(self):
        answer = ask('solve', 'a*x + b*y = 1, c*x + d*y = 0')
        self.assertTrue(answer['text'].startswith('si a*d - b*c != 0'))
        self.assertIn('a·d − b·c = 0', answer['warnings'][0])


if __name__ == '__main__':
    unittest.main()
