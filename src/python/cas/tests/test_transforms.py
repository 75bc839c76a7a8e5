import unittest

from asking import ask, titles
from tv_core import parse, same_value, steps_ending_in


class Transforms(unittest.TestCase):
    # Pairs of the usual tables.
    PAIRS = [
        ('laplace', 't', 'sin(2t)', '2/(s^2+4)'),
        ('laplace', 't', '(1-cos(t))/t', 'ln(1+1/s^2)/2'),
        ('laplace', 't', '(exp(-t)-exp(-3t))/t + 1', 'ln((s+3)/(s+1)) + 1/s'),
        ('laplace', 't', 'exp(-t)*sin(a*t)/t', 'atan(a/(s+1))'),
        ('laplace', 't', 't*exp(-2t)', '1/(s+2)^2'),
        ('laplace', 't', 'exp(-t)*cos(3t)', '(s+1)/((s+1)^2+9)'),
        ('laplace', 't', 't*sin(t)', '2s/(s^2+1)^2'),
        ('laplace', 't', 'sin(t)^2', '2/(s*(s^2+4))'),
        ('laplace', 't', 'sqrt(t)', 'sqrt(pi)/(2*s^(3/2))'),
        ('laplace', 't', '(t-1)*Heaviside(t-1)', 'exp(-s)/s^2'),
        ('laplace', 't', 't*Heaviside(t-1)', 'exp(-s)*(1/s^2+1/s)'),
        ('laplace', 't', 'cos(2t+pi/3)', '(s/2-sqrt(3))/(s^2+4)'),
        ('laplace', 't', 'u(t-2) + 3δ(t-1)', 'exp(-2s)/s + 3exp(-s)'),
        ('laplace', 't', 'delta(t-1,5)', 'exp(-3s/2)'),
        ('laplace', 't', 'tu(t-1)', 'exp(-s)*(1/s^2+1/s)'),
        ('laplace', 't', '3H(t-2)', '3exp(-2s)/s'),
        ('laplace', 't', 'H(1-k)t', 'H*(1-k)/s^2'),
        ('laplace', 't', 'u*(t-2)', 'u/s^2 - 2u/s'),
        ('fourier', 't', 'exp(-2t)u(t)', '1/(2+i*omega)'),
        ('fourier', 't', 'exp(-t^2)', 'sqrt(pi)*exp(-omega^2/4)'),
        ('fourier', 't', 'exp(-abs(t))', '2/(1+omega^2)'),
        ('fourier', 't', '1/(1+t^2)', 'pi*exp(-abs(omega))'),
        ('fourier', 't', 'Heaviside(t+1)-Heaviside(t-1)', '2*sin(omega)/omega'),
        ('fourier', 't', '(1-abs(t))(u(t+1)-u(t-1))', '2*(1-cos(omega))/omega^2'),
        ('fourier', 't', 't(u(t)-u(t-1))', '(exp(-i*omega)*(1+i*omega)-1)/omega^2'),
        ('laplace', 't', 'abs(t-3)', '3/s - 1/s^2 + 2exp(-3s)/s^2'),
        ('z', 'n', 'u(n-2) + delta(n)', '1/(z^2-z) + 1'),
        ('z', 'n', '2^n', 'z/(z-2)'),
        ('z', 'n', 'n*(1/2)^n', '2z/(2z-1)^2'),
        ('z', 'n', 'n^2', 'z*(z+1)/(z-1)^3'),
        ('z', 'n', 'sin(3n)', 'z*sin(3)/(z^2-2z*cos(3)+1)'),
        ('z', 'n', '1/factorial(n)', 'exp(1/z)'),
        ('z', 'n', 'KroneckerDelta(n-2, 0)', '1/z^2'),
    ]

    def test_tables(self):
        for kind, variable, typed, expected in self.PAIRS:
            with self.subTest(f'{kind} {typed}'):
                answer = ask('transform', typed, kind=kind, var=variable)
                self.assertTrue(same_value(parse(answer['text']), parse(expected)), answer['text'])
                self.assertEqual(answer['warnings'], [])
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))

    def test_integrals_that_do_not_converge(self):
        self.assertIn('no converge', ask('transform', 'exp(t^2)', kind='laplace', var='t')['error'])
        self.assertIn('no converge', ask('transform', 'exp(-t)', kind='fourier', var='t')['error'])


    def test_a_refusal_names_what_was_typed(self):
        self.assertIn('de t*floor(t)', ask('transform', 't*floor(t)', kind='laplace', var='t')['error'])
        self.assertIn('de A*exp', ask('transform', 'A*exp(-a*abs(t))', kind='fourier', var='t')['error'])


class LaplaceSteps(unittest.TestCase):
    def test_inverse(self):
        for typed, expected in [
            ('2/(s^2+4)', 'sin(2t)'),
            ('(s+3)/(s^2+3s+2)', '2exp(-t)-exp(-2t)'),
            ('s/(s^2+2s+5)', 'exp(-t)*(cos(2t)-sin(2t)/2)'),
            ('1/(s-1)^3', 't^2*exp(t)/2'),
            ('1/(s*(s^2+1))', '1-cos(t)'),
            ('1/(s^2+1)^2', '(sin(t)-t*cos(t))/2'),
            ('1/(s^2-2)', 'sinh(sqrt(2)*t)/sqrt(2)'),
            ('exp(-2s)/s^2', '(t-2)*Heaviside(t-2)'),
            ('1/(s^4+4)', '(sin(t)*cosh(t)-cos(t)*sinh(t))/4'),
            ('1/sqrt(s)', '1/sqrt(pi*t)'),
        ]:
            with self.subTest(typed):
                answer = ask('laplace_steps', typed, sub='inverse')
                self.assertIsNot(same_value(parse(answer['text']), parse(expected)), False)
                self.assertEqual(answer['warnings'], [])
                self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))
        self.assertEqual(
            titles(ask('laplace_steps', '(s+3)/(s^2+3s+2)', sub='inverse')),
            ['Factorizar el denominador', 'Fracciones parciales', 'Leer la tabla al revés'],
        )

    def test_initial_values(self):
        for typed, expected in [
            ("y'' + 3y' + 2y = 0, y(0)=1, y'(0)=0", '2exp(-t)-exp(-2t)'),
            ("y'' + y = sin(2t), y(0)=0, y'(0)=1", '5sin(t)/3-sin(2t)/3'),
            ("y'' + 4y = cos(2t), y(0)=0, y'(0)=0", 't*sin(2t)/4'),
            ("y' + 2y = exp(-t), y(0)=1", 'exp(-t)'),
        ]:
            with self.subTest(typed):
                answer = ask('laplace_steps', typed, sub='ivp')
                self.assertTrue(same_value(parse(answer['text']), parse(expected)), answer['text'])
                self.assertEqual(answer['warnings'], [])

    def test_what_laplace_cannot_do(self):
        self.assertIn('Falta la condición y(0)', ask('laplace_steps', "y' = 2y", sub='ivp')['error'])
        self.assertIn('coeficientes constantes', ask('laplace_steps', "y' + t*y = 0, y(0)=1", sub='ivp')['error'])


if __name__ == '__main__':
    unittest.main()
