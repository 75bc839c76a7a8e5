"""Odd lines are refused while they are read, with a sentence that says what to change."""

import traceback
import unittest

import sympy
from asking import ask


class Refusals(unittest.TestCase):
    def test_what_is_no_number_stays_out_of_arithmetic(self):
        for op, expr, fields, said in [
            ('evaluate', 'phi(x,y)', {}, 'quita la coma'),
            ('evaluate', 'e^(x,x)', {}, 'quita la coma'),
            ('evaluate', '2*(x=1)', {}, 'no es un número'),
            ('evaluate', 'sin([1,2])', {}, 'no puede ir en «sin»'),
            ('evaluate', '2^[1,2]', {}, 'un exponente'),
            ('evaluate', '[1,[2,3]]', {}, 'cada fila'),
            ('evaluate', 'max(i,1)', {}, 'revisa sus argumentos'),
            ('evaluate', 'i<2', {}, 'no tienen orden'),
            ('evaluate', '1+diff(x,x,n)', {}, 'número natural'),
            ('evaluate', 'sin 2x', {}, 'falta su argumento'),  # no product
            ('integrate', 'e', {'var': 'x', 'lower': 'i', 'upper': '2'}, 'números reales'),
            ('summation', 'k', {'var': 'k', 'lower': '1', 'upper': '[1,2]'}, 'una suma'),
            ('series', 'x^i', {}, 'no tiene polinomio de Taylor'),
            ('dsolve', "y'=3=2", {}, 'una igualdad entre dos'),
            ('solve', 'A', {'defs': [{'name': 'A', 'params': [], 'body': '[[1,2],[3,4]]'}]}, 'resolver(A, b)'),
        ]:
            with self.subTest(expr):
                self.assertIn(said, ask(op, expr, **fields).get('error', ''))

    def test_a_decimal_comma_is_named(self):
        for op, expr, fields in [
            ('evaluate', '3,5*2', {}),
            ('evaluate', '2*(3,5)', {}),
            ('evaluate', 'ln(2,5)', {}),
            ('solve', '0, 5x=2', {'var': 'x'}),
            ('solve', 'x+1, 5=4', {'var': 'x'}),
            ('solve', 'x+0, 5x=3', {'var': 'x'}),
            ('solve', 'x^2-0, 5x', {}),
            ('integrate', '0', {'var': '5x', 'lower': 'x'}),
            ('dsolve', "y'=0,5y", {}),
        ]:
            with self.subTest(expr):
                self.assertIn('decimales con punto', ask(op, expr, **fields).get('error', ''))

    def test_an_error_inside_a_package_can_be_told(self):
        try:
            sympy.Rational('a')
        except TypeError as problem:
            self.assertIn('sympy/core', ''.join(traceback.format_exception(problem)))
        else:
            self.fail('a is no number')

    def test_endless_calls_by_way_of_c_are_refused(self):
        def call(number, _=None):
            return sorted([number], key=lambda _: max(map(call, [number + 1])))

        with self.assertRaises(RecursionError):
            call(0)

    def test_letters_that_are_called_are_no_factors(self):
        for expr in ('V(t) = V(0)*e^(-t/T)', 'a(n) = a(1) + (n-1)*d'):
            self.assertIn('no está definida', ask('solve', expr).get('error', ''))
        self.assertEqual(ask('solve', 'a(x-1) = a')['text'], '{2}')

    def test_zero_is_transformed_back(self):
        self.assertEqual(ask('transform', '0', kind='ilaplace')['text'], '0')

    def test_a_system_may_have_digits_around_its_commas(self):
        for system in ('x+y=3, 2x-y=0', 'x+y-3, 2x-y'):
            self.assertEqual(ask('solve', system)['text'], ask('solve', 'x=1, y=2')['text'])


class Signs(unittest.TestCase):
    def test_degrees_are_degrees_in_every_angle_unit(self):
        for angle in ('rad', 'deg', 'grad'):
            for expr, text in [('sin(30°)', '1/2'), ('cos(60°)+tan(45°)', '3/2'), ('sin((20+10)°)^2', '1/4')]:
                with self.subTest(f'{expr} {angle}'):
                    self.assertEqual(ask('evaluate', expr, angle=angle)['text'], text)
