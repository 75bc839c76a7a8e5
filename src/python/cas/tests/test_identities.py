"""Proofs of trigonometric identities: the moves of a class, and no claim without a way."""

import unittest

from asking import ask, titles


def prove(lhs, rhs, **fields):
    return ask('identity', lhs=lhs, rhs=rhs, **fields)


class Identities(unittest.TestCase):
    def test_a_proof_shows_its_moves(self):
        for lhs, rhs, moves in [
            ('tan(x)+cot(x)', 'sec(x)*csc(x)', ['Pasar a senos y cosenos', 'Común denominador', 'Identidad fundamental']),
            ('sin(x+y)', 'sin(x)*cos(y)+cos(x)*sin(y)', ['Fórmulas de adición']),
            ('cos(2*x)', '2*cos(x)^2-1', ['Ángulo doble']),
            ('sin(-x)', '-sin(x)', ['Ángulo opuesto']),
            ('sin(pi/2-x)', 'cos(x)', ['Ángulos relacionados']),
            ('cosh(x)^2-sinh(x)^2', '1', ['Identidad fundamental']),
        ]:
            with self.subTest(lhs):
                answer = prove(lhs, rhs)
                self.assertTrue(answer['proved'])
                self.assertEqual(titles(answer)[: len(moves)], moves)
        conjugate = prove('(1-sin(x))/cos(x)', 'cos(x)/(1+sin(x))')
        self.assertIn('Multiplicar por el conjugado', titles(conjugate))

    def test_what_is_false_is_never_proved(self):
        for lhs, rhs in [('sin(2*x)', '2*sin(x)'), ('sqrt(sin(x)^2)', 'sin(x)'), ('cos(x/2)', 'sqrt((1+cos(x))/2)')]:
            with self.subTest(lhs):
                self.assertNotIn('proved', prove(lhs, rhs))

    def test_degrees(self):
        self.assertTrue(prove('sin(90-x)', 'cos(x)', angle='deg')['proved'])
        self.assertNotIn('proved', prove('sin(90-x)', 'cos(x)'))
