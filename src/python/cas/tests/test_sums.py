import unittest

from asking import ask, titles
from tv_core import parse, same_value, steps_ending_in


def total(term, lower='1', upper='n', op='summation', var='k'):
    return ask(op, term, var=var, lower=lower, upper=upper)


class Sums(unittest.TestCase):
    # Closed forms from any table of finite sums and series.
    VALUES = [
        ('k^3', '1', 'n', 'n^2*(n + 1)^2/4'),
        ('2k+1', '1', 'n', 'n*(n + 2)'),
        ('1/(k*(k+1))', '1', 'n', 'n/(n + 1)'),
        ('3/2^k', '1', 'oo', '3'),
        ('1/k^2', '1', 'oo', 'pi^2/6'),
        ('(-1)^(k+1)/k', '1', 'oo', 'log(2)'),
        ('x^k/factorial(k)', '0', 'oo', 'exp(x)'),
        ('binomial(n,k)', '0', 'n', '2^n'),
        ('log(k/(k+1))', '1', 'n', '-log(n + 1)'),
        ('k^2', '1', '100', '338350'),
        ('1/k', '1', 'oo', 'oo'),
        ('k^2*binomial(n,k)', '0', 'n', '2^(n - 2)*n*(n + 1)'),
        ('ln(k)', '1', 'n', 'log(factorial(n))'),
        ('0.999^k', '0', 'oo', '1000'),
    ]

    def test_closed_forms(self):
        for term, lower, upper, text in self.VALUES:
            with self.subTest(term):
                answer = total(term, lower, upper)
                self.assertEqual((answer['text'], answer['warnings']), (text, []))
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))

    def test_telescoping_steps(self):
        self.assertEqual(
            titles(total('1/(k*(k+1))')), ['Fracciones parciales', 'Escribir los términos', 'Cancelar', 'Simplificar']
        )
        self.assertEqual(
            titles(total('1/(k*(k+1)*(k+2))'))[:3], ['Escribir como resta', 'Escribir los términos', 'Cancelar']
        )

    def test_a_sum_in_front_stands_in_brackets(self):
        for op, term in [('summation', '(a+b)*k'), ('diff', '(a+b)/k')]:
            self.assertIn(r'= \left(a + b\right)', total(term, op=op)['steps'][0]['latex'].replace('&', ''))

    def test_conditions_become_warnings(self):
        self.assertEqual(
            total('x^k/k', '1', 'oo')['warnings'], ['La suma converge solo si −1 ≤ x < 1; si no, diverge.']
        )
        finite, endless = total('r^k', '0', 'n'), total('r^k', '0', 'oo')
        self.assertTrue(same_value(parse(finite['text']), parse('(1-r^(n+1))/(1-r)')))
        self.assertEqual(finite['warnings'], ['Fórmula del caso general; si r = 1: n + 1.'])
        self.assertEqual(
            (endless['text'], endless['warnings']), ('1/(1 - r)', ['La suma converge solo si |r| < 1; si no, diverge.'])
        )

    def test_empty_ranges(self):
        for op, word, text in [('summation', 'La suma', '0'), ('product', 'El producto', '1')]:
            answer = total('k', '5', '3', op)
            self.assertEqual(answer['text'], text)
            self.assertEqual(
                answer['warnings'], [f'{word} no tiene términos: el límite inferior (5) es mayor que el superior (3).']
            )

    def test_division_by_zero(self):
        for term, lower, upper, index in [
            ('1/k', '0', '3', 0),
            ('1/(k^2-4)', '1', 'oo', 2),
            ('1/(k^2-250000)', '1', 'oo', 500),
            ('1/(k-3)', '1', 'n', 3),
            ('1/sin(pi*k/3)', '1', '9', 3),
        ]:
            with self.subTest(term):
                error = f'El término no está definido en k = {index} (división entre cero).'
                self.assertEqual(total(term, lower, upper)['error'], error)
        self.assertEqual(total('ln(k)', '0', '5')['error'], 'El término no está definido en k = 0.')

    def test_divergent_and_unknown_series(self):
        answer = total('ln(1+1/k)', '1', 'oo')
        self.assertEqual((answer['text'], answer['latex'], answer['numeric']), ('diverge', r'\text{diverge}', False))
        self.assertEqual(answer['warnings'], ['La serie diverge.'])
        self.assertEqual(total('1/2^k', '-oo', '0')['text'], 'diverge')
        # Σ k^(−k): the "sophomore's dream"
        answer = total('1/k^k', '1', 'oo')
        self.assertAlmostEqual(float(answer['text']), 1.29128599706266, places=13)
        self.assertEqual(answer['warnings'], ['No encontré una forma cerrada; valor numérico ≈ 1.29128599706266.'])
        # Terms that cancel, and terms that only Stirling's formula compares with 1/√k.
        self.assertAlmostEqual(float(total('sqrt(4^k+1)-2^k', '1', 'oo')['text']), 0.483896535564965, places=14)
        self.assertEqual(total('binomial(2k,k)/4^k', '1', 'oo')['text'], 'diverge')
        # Two harmonic halves: the sum is minus Euler's constant.
        self.assertNotEqual(total('ln(1+1/k)-1/k', '1', 'oo').get('text'), 'diverge')

    def test_convergent_waves_are_not_called_divergent(self):
        # Σ sin(k)/k = (π − 1)/2; the tests of the algebra library call it divergent.
        self.assertNotEqual(total('sin(k)/k', '1', 'oo').get('text'), 'diverge')
        self.assertAlmostEqual(float(total('1-cos(1/k)', '1', 'oo')['numeric']), 0.778758579552758, places=12)

    def test_power_series_converge_up_to_their_ends(self):
        for term, interval in [
            ('x^n/(n*3^n)', '−3 ≤ x < 3'),
            ('(x-2)^n/(n^2*3^n)', '−1 ≤ x ≤ 5'),
            ('(1-x)^n/n', '0 < x ≤ 2'),
            ('(-1)^n*x^(2*n+1)/(2*n+1)', '−1 ≤ x ≤ 1'),
            ('(2*x-1)^n/sqrt(n)', '0 ≤ x < 1'),
            ('n*x^n', '−1 < x < 1'),
            ('x^n/(2^n+3^n)', '−3 < x < 3'),
            ('n^n*x^n/n!', '−e^(−1) ≤ x < e^(−1)'),
            ('binomial(2n,n)*x^n', '−1/4 ≤ x < 1/4'),
            ('x^n/(n*ln(n+1))', '−1 ≤ x < 1'),
            ('x^n/(n*ln(n+1)^2)', '−1 ≤ x ≤ 1'),
            ('(sqrt(n+1)-sqrt(n))*x^n', '−1 ≤ x < 1'),
            ('x^n/n!', 'x ∈ ℝ'),
            ('n!*(x+1)^n', 'x = −1'),
        ]:
            with self.subTest(term):
                self.assertEqual(ask('power_series', term)['text'], interval)
        for term in ('x^n/(sqrt(n)+(-1)^n)', 'x^n/n^2+1/n', 'binomial(1/2,n)*x^n', '(x^2+1)^n/n'):
            with self.subTest(term):
                self.assertFalse(ask('power_series', term)['ok'])

    def test_products(self):
        for term, lower, upper, text in [
            ('k', '1', 'n', 'factorial(n)'),
            ('(k+1)/k', '1', 'n', 'n + 1'),
            ('1-1/k^2', '2', 'oo', '1/2'),
            ('2k', '1', 'n', '2^n*factorial(n)'),
            ('1+1/k', '1', 'oo', 'diverge'),
            ('(k^2+k+1)/(k^2-k+1)', '1', 'n', 'n^2 + n + 1'),
        ]:
            with self.subTest(term):
                self.assertEqual(total(term, lower, upper, 'product')['text'], text)
        self.assertIn('forma cerrada', total('k^2+1', '1', 'n', 'product')['error'])


if __name__ == '__main__':
    unittest.main()
