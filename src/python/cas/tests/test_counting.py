import unittest

from asking import ask, titles


class Counting(unittest.TestCase):
    def test_formulas(self):
        for kind, n, r, text in [
            ('C', '10', '3', '120'),
            ('V', '10', '3', '720'),
            ('VR', '10', '3', '1000'),
            ('CR', '5', '3', '35'),
            ('PR', '5', '[3,2]', '10'),
            ('PC', '6', '', '120'),
            ('D', '4', '', '9'),
            ('C', 'n', '2', 'n*(n - 1)/2'),
            ('C', '3', '5', '0'),
        ]:
            with self.subTest(f'{kind}({n}, {r})'):
                self.assertEqual(ask('comb', kind, sub='count', n=n, r=r)['text'], text)
        self.assertFalse(ask('comb', 'C', sub='count', n='5.5', r='2')['ok'])
        self.assertFalse(ask('comb', 'P', sub='count', n='100000')['ok'])

    def test_equations(self):
        stored = [{'name': name, 'params': [], 'body': '3'} for name in 'CVPn']
        for typed, text in [
            ('C(n,2) = 45', '{10}'),
            ('V(n,2) = 56', '{8}'),
            ('C(n,3) = C(n,5)', '{8}'),
            ('P(n) = 720', '{6}'),
            ('V(n,3) = 6*C(n,2)', '{5}'),
            ('C(10,n) = 120', '{3, 7}'),
            ('C(n,2) = 46', '{}'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('comb', typed, sub='solve', var='n')['text'], text)
                found = ask('comb', typed, sub='solve', var='n', defs=stored)
                self.assertEqual((found['text'], found['warnings']), (text, []))

    def test_newton(self):
        for typed, kind, k, text in [
            ('(x+1)^5', 'desarrollo', None, 'x^5 + 5*x^4 + 10*x^3 + 10*x^2 + 5*x + 1'),
            ('(2x-1/x)^6', 'independiente', None, '-160'),
            ('(x^2+2/x)^9', 'coeficiente', '6', '2016'),
            ('(a+b)^10', 'termino', '4', '120*a^7*b^3'),
            ('(x^2+1/x)^7', 'independiente', None, '0'),
        ]:
            with self.subTest(f'{typed} {kind}'):
                self.assertEqual(ask('comb', typed, sub='binom', kind=kind, k=k)['text'], text)


class Progressions(unittest.TestCase):
    def test_arithmetic(self):
        for typed, text in [
            ('a1=2, d=3, n=10', 'a1 = 2; d = 3; an = 3*n - 1; n = 10; a10 = 29; S10 = 155'),
            ('a3=7, a8=22', 'a1 = 1; d = 3; an = 3*n - 2; Sn = n*(3*n - 1)/2'),
            ('a1=1, d=2, S=100', 'a1 = 1; d = 2; an = 2*n - 1; n = 10; a10 = 19; S10 = 100'),
            ('a10=20, S10=110', 'a1 = 2; d = 2; an = 2*n; n = 10; a10 = 20; S10 = 110'),
            ('a5=14, S10=155', 'a1 = 2; d = 3; an = 3*n - 1; n = 10; a10 = 29; S10 = 155'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('prog', typed, sub='arith')['text'], text)
        self.assertIn('se contradicen', ask('prog', 'a1=2, a3=5, d=1', sub='arith')['error'])
        both = ask('prog', 'a1=10, d=-2, S=28', sub='arith')['text']
        self.assertIn('n = 4; a4 = 4; S4 = 28 |', both)
        self.assertIn('n = 7; a7 = -2; S7 = 28', both)
        self.assertIn('Faltan datos', ask('prog', 'a1=2', sub='arith')['error'])

    def test_geometric(self):
        self.assertTrue(ask('prog', 'a1=3, r=1/2', sub='geom')['text'].endswith('S∞ = 6'))
        for typed, answer in [
            ('a1=3, r=2, S=93', 'n = 5; a5 = 48'),
            ('an=24, r=2, S=45', 'a1 = 3; r = 2; an = 3*2^(n - 1); n = 4'),
            ('an=5, r=1, S=20', 'a1 = 5; r = 1; an = 5; n = 4'),
        ]:
            self.assertIn(answer, ask('prog', typed, sub='geom')['text'])
        self.assertIn('Ninguna progresión', ask('prog', 'a1=3, an=25, r=2', sub='geom')['error'])
        equal_terms = ask('prog', 'a1=4, r=1, n=6', sub='geom')['steps'][2]
        self.assertEqual(equal_terms['latex'], r'S_{6} = n\,a_1 = 24')
        self.assertIn('r = -2;', ask('prog', 'a1=3, a3=12, a4=-24', sub='geom')['text'])
        both = ask('prog', 'a1=2, a5=32', sub='geom')
        self.assertIn('r = 2;', both['text'])
        self.assertIn('r = -2;', both['text'])
        both = ask('prog', 'S3=14, a1=2', sub='geom')
        self.assertTrue('r = 2;' in both['text'] and 'r = -3;' in both['text'])

    def test_means(self):
        self.assertEqual(ask('prog', '2', sub='means', b='50', k='3', kind='arit')['text'], '14, 26, 38')
        self.assertEqual(ask('prog', '3', sub='means', b='48', k='3', kind='geom')['text'], '6, 12, 24')

    def test_general_terms(self):
        for typed, text in [
            ('1, 4, 9, 16, 25', 'n^2'),
            ('3, 7, 11, 15', '4*n - 1'),
            ('1, 8, 27, 64', 'n^3'),
            ('2, 6, 18, 54', '2*3^(n - 1)'),
            ('1/2, 2/3, 3/4, 4/5', 'n/(n + 1)'),
            ('1, 2, 6, 24, 120', 'factorial(n)'),
            ('1, 1, 2, 3, 5, 8, 13', 'an = a(n-1)+a(n-2)'),
            ('1, 3, 7, 15, 31', '2^n - 1'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('prog', typed, sub='guess')['text'], text)
        self.assertEqual(titles(ask('prog', '3, 7, 11, 15', sub='guess')), ['Diferencias', 'Término general'])
        self.assertFalse(ask('prog', '2, 3, 5, 7, 11', sub='guess')['ok'])


if __name__ == '__main__':
    unittest.main()
