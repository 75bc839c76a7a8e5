import unittest

from asking import ask


class Inequalities(unittest.TestCase):
    def test_regions(self):
        for typed, expected in [
            ('(x+1)/(x-2) >= 2', '2 < x <= 5'),
            ('-2x + 3 <= 7', 'x >= -2'),
            ('x^2 - 5x + 6 > 0', 'x < 2 o x > 3'),
            ('x^2 + 1 < 0', '{}'),
            ('(x-1)^2 > 0', 'x != 1'),
            ('(x-1)^2 <= 0', 'x = 1'),
            ('abs(2x+1) >= 5', 'x <= -3 o x >= 2'),
            ('ln(x) < 1', '0 < x < e'),
            ('sqrt(x)^2 < 4', '0 <= x < 4'),
            ('(x-1)(x+1)/(x-1) > 0', '-1 < x < 1 o x > 1'),
            ('sin(x) > 1/2', 'pi/6 + 2*pi*n < x < 5*pi/6 + 2*pi*n'),
            ('-3 < 2x + 1 <= 7', '-2 < x <= 3'),
            ('x > 2, x^2 < 16', '2 < x < 4'),
            ('x^2 = 4, x > 0', '{2}'),
            ('sqrt(x+2) > x', '-2 <= x < 2'),  # squaring adds −1
            ('(x-1)*sqrt(x^2-x-2) >= 0', 'x = -1 o x >= 2'),
            ('x^(1/3) < x', '-1 < x < 0 o x > 1'),
            ('1/x != 1', 'x != 0, x != 1'),
            ('x^2 < 1e-30', '-1/1000000000000000 < x < 1/1000000000000000'),
            ('floor(x) > 2', 'x >= 3'),
            ('cos(x) > 1/2', '-pi/3 + 2*pi*n < x < pi/3 + 2*pi*n'),
            ('sin(x) < 1', 'x != pi/2 + 2*pi*n'),
            ('0 < sin(x) <= 1', '2*pi*n < x < pi + 2*pi*n'),
            ('cos(x) >= 1/2, 0 <= x <= 2pi', '0 <= x <= pi/3 o 5*pi/3 <= x <= 2*pi'),
            ('tan(x) >= 1, 0 <= x < 2pi', 'pi/4 <= x < pi/2 o 5*pi/4 <= x < 3*pi/2'),
            ('sin(x)*sqrt(4-x^2) >= 0', 'x = -2 o 0 <= x <= 2'),
        ]:
            with self.subTest(typed):
                answer = ask('solve', typed)
                self.assertEqual(answer['text'], expected)
                self.assertEqual(answer['steps'][-1]['latex'], answer['latex'])
        self.assertIn('signo de a', ask('solve', 'a*x > 3', var='x')['error'])
        self.assertIn('indica un intervalo', ask('solve', 'x*sin(x) > 1')['error'])


if __name__ == '__main__':
    unittest.main()
