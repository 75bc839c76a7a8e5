import io
import json
import unittest
from contextlib import redirect_stderr, redirect_stdout
from types import SimpleNamespace

import tv_host
import tv_program


def run(code, inputs=()):
    """The result, what was printed, and what reached the page."""
    sent = []
    tv_host.bridge = SimpleNamespace(tell=sent.append, emit=lambda kind, text: sent.append(json.loads(text)))
    tv_program.set_inputs(json.dumps(inputs))
    with redirect_stdout(io.StringIO()) as printed:
        return json.loads(tv_program.run(code)), printed.getvalue(), sent


class Running(unittest.TestCase):
    def test_programs_that_end_well(self):
        for code, printed in [
            ('import sys\nprint(1)\nsys.exit()\nprint(2)', '1\n'),
            ('if __name__ == "__main__": print("sí")', 'sí\n'),
            ('import math\nprint(len(str(math.factorial(2000))))', '5736\n'),
            ('from dataclasses import dataclass\n@dataclass\nclass P: x: int\nprint(P(1))', 'P(x=1)\n'),
            ('print(input("a? ") + input())', 'a? 3\n\n3\n'),
        ]:
            with self.subTest(code):
                result, output, _ = run(code, ['3', ''])
                self.assertEqual((result.get('error'), output), (None, printed))

    def test_nothing_is_left_for_the_next_run(self):
        run('import sys, decimal\nx = 1\nsys.setrecursionlimit(60)\ndecimal.getcontext().prec = 2\nsys.stdout = None')
        self.assertEqual(run('from decimal import Decimal\nprint(Decimal(1) / 8, "x" in dir())')[1], '0.125 False\n')
        run('import math\nmath.pi = 3.14\ndel math.e')
        self.assertEqual(run('from math import *\nprint(f"{pi:.4f} {e:.4f}")')[1], '3.1416 2.7183\n')

    def test_a_file_left_open_is_no_fault(self):
        with redirect_stderr(io.StringIO()) as warned:
            result = run('open("/tmp/notas.txt", "w").write("7")')[0]
        self.assertEqual((result['ok'], warned.getvalue()), (True, ''))

    def test_faults(self):
        for code, line, col, message in [
            ('def f():\n    return "ñ", 1 / 0\nf()', 2, 17, 'No se puede dividir entre cero.'),
            ('total = 1\nprint(totl)', 2, 7, '«totl» no está definido. ¿Querías escribir «total»?'),
            ('math.pi', 1, 1, '«math» no está definido. ¿Falta «import math»?'),
            ('x = (1', 1, 5, 'Falta cerrar «(».'),
            ('import math\nmath.sqrt(-1)', 2, 1, 'La función necesita un número mayor o igual que cero.'),
            ('"7" % 2', 1, 1, 'Se aplica «%» a un texto. ¿Falta int(…)?'),
            ('max([])', 1, 1, 'max() necesita al menos un elemento.'),
            ('int([1])', 1, 1, 'int() no puede convertir un list.'),
            ('import tavelo, sympy\ntavelo.plot(sympy.sympify("zeta(x)"))', 2, 1, 'plot no sabe dibujar zeta(x): calcula unos puntos y envía las dos listas.'),
            ('raise ValueError("mío {0}")', 1, 1, 'mío {0}'),
            ('exit(3)', 1, 1, 'El programa salió con: 3'),
            ('input()', 1, 1, 'No quedan entradas precargadas: escríbelas con el botón de la consola.'),
            ('import matplotlib.pyplot', 1, 1, 'Esta instalación no incluye matplotlib. Dibuja con tavelo.plot(…).'),
        ]:
            with self.subTest(code):
                error = run(code)[0]['error']
                self.assertEqual((error['line'], error['col'], error['message']), (line, col, message))
                self.assertNotIn('tv_program', error['traceback'])

    def test_plot(self):
        for arguments, lines in [
            ('log(x) + E*Abs(x)**2', ['y = ln(x) + e*abs(x)^2']),
            ('sin(t), Eq(x**2 + y**2, 4), "r = 2"', ['y = sin(x)', 'x^2 + y^2 = 4', 'r = 2']),
            ('Piecewise((1, (x > 0) & (x < 1)), (x, True))', ['{x > 0 and x < 1: 1, x}']),
            ('gamma(x), acot(x), Eq(y, Derivative(x**2))', ['y = factorial(x - 1)', 'y = atan(1/x)', 'y = 2*x']),
            ('Heaviside(x)', ['{x < 0: 0, x >= 0 and x <= 0: 1/2, 1}']),
            ('np.array([1, 2]), [Rational(1, 2), 1e-7]', ['datos((1.0, 0.5), (2.0, 1e-07))']),
        ]:
            with self.subTest(arguments):
                start = 'from sympy import *\nimport tavelo, numpy as np\nx, y, t = symbols("x y t")\n'
                self.assertEqual(run(f'{start}tavelo.plot({arguments})')[2][-1], {'exprs': lines})

    def test_expressions_are_sent_as_people_write_them(self):
        start = 'from sympy import *\nimport tavelo\nx, y, e, vel, xi = symbols("x y e vel xi")\nf = Function("f")\n'
        for expression, line in [
            ('(1 + I)**2', '(1 + i)^2'),
            ('vel*xi', 'v_el*ξ'),
            ('Integral(x*y, (x, 0, 1), (y, 0, 2))', 'integral(integral(x*y, x, 0, 1), y, 0, 2)'),
            ('Sum(x**2, (x, 1, oo))', 'sum(x^2, x, 1, oo)'),
            ('Eq(f(x).diff(x, 2), -f(x))', "f''(x) = -f(x)"),
            ('Derivative(x**4, (x, 2))', 'diff(x^4, x, 2)'),
            ('Eq(e, 2*x)', 'e = 2*x'),
            ('Symbol("Omega")*GoldenRatio', '((1 + sqrt(5))/2)*Omega'),
        ]:
            with self.subTest(expression):
                self.assertEqual(run(f'{start}tavelo.enviar_al_cas({expression})')[2][-1], {'expr': line})
        for expression, name in [('e*x', '«e»'), ('2*Symbol("phi")', '«phi»')]:
            self.assertIn(name, run(f'{start}tavelo.enviar_al_cas({expression})')[0]['error']['message'])


class StandIn(unittest.TestCase):
    START = 'import numpy as np\nfrom numpy.linalg import inv\nA = np.array([[2, 1], [5, 3]])\nv = np.array([1.5, -2])\n'

    def test_prints_what_numpy_prints(self):
        for code, printed in [
            ('print(A * v + 1)', '[[ 4.  -1. ]\n [ 8.5 -5. ]]'),
            ('print(A @ v, v @ A, v @ v, A.T[0], A.sum(axis=0), A.mean())', '[1.  1.5] [-7.  -4.5] 6.25 [2 5] [7 4] 2.75'),
            ('print(inv(A), np.linalg.solve(A, v))', '[[ 3. -1.]\n [-5.  2.]] [  6.5 -11.5]'),
            ('row = A[0]; row[1] = 7.9; A[:, 0] *= 2; print(repr(A))', 'array([[ 4,  7],\n       [10,  3]])'),
            ('print(np.polyfit([0, 1, 2, 3], [1, 2, 2, 5], 2))', '[ 0.5 -0.3  1.2]'),
            ('print(v / 0, v > 0, (v > 0) + (v > 0), np.array([1e-6, 1.5]))', '[ inf -inf] [ True False] [ True False] [1.0e-06 1.5e+00]'),
            ('print(np.linalg.solve([[1e9, 0], [1, 1e-9]], [1e9, 1]))', '[1. 0.]'),
            ('print(np.arange(1, 2, 0.25), np.linspace(0, 1, 4))', '[1.   1.25 1.5  1.75] [0.         0.33333333 0.66666667 1.        ]'),
        ]:
            with self.subTest(code):
                result, output, told = run(self.START + code)
                self.assertEqual((result.get('error'), output, len(told)), (None, printed + '\n', 1))

    def test_refuses_what_it_cannot_do(self):
        for code, words in [
            ('np.fft', 'no incluye «fft»'),
            ('from numpy.linalg import eig', 'no incluye «linalg.eig»'),
            ('v[v > 0]', 'no incluye índices'),
            ('np.array([1j])', 'no incluye arrays de complex'),
            ('A ** 70', '64 bits'),
            ('A += v', 'dtype=float'),
            ('inv([[1, 2], [2, 4]])', 'singular'),
            ('inv([[0.1, 0.2, 0.3], [0.4, 0.5, 0.6], [0.7, 0.8, 0.9]])', 'singular'),
            ('v + [1, 2, 3]', 'no son compatibles'),
        ]:
            with self.subTest(code):
                self.assertIn(words, run(self.START + code)[0]['error']['message'])

    def test_sympy_does_not_take_it_for_the_real_one(self):
        self.assertEqual(run(self.START + 'import sympy\nprint(sympy.lambdify("x", "acos(x)")(1))')[1], '0.0\n')
