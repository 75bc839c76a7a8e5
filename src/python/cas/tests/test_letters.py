import unittest

from asking import ask
from tv_core import steps_ending_in
from tv_foreign_text import fit_to_show


class OtherLetters(unittest.TestCase):
    def check(self, answer, text, warning):
        self.assertEqual((answer.get('text'), ' '.join(answer.get('warnings', ()))), (text, warning))
        self.assertTrue(steps_ending_in(answer['steps'], answer['latex']))

    def test_integrals_say_when_they_hold(self):
        for typed, a, b, text, warning in [
            ('x^2', '0', 'a', 'a^3/3', ''),
            ('e^(-a*x)', '0', 'oo', '1/a', 'La integral es 1/a si a > 0. Si a ≤ 0, diverge.'),
            ('x^(-p)', '1', 'oo', '1/(p - 1)', 'La integral es 1/(p − 1) si p > 1. Si p ≤ 1, diverge.'),
            ('x^n', '0', '1', '1/(n + 1)', 'La integral es 1/(n + 1) si n > −1. Si n ≤ −1, diverge.'),
            (
                '1/(x-a)^2',
                '0',
                '1',
                '1/(a*(a - 1))',
                'La integral es 1/(a·(a − 1)) si a < 0, o si a > 1. Si 0 ≤ a ≤ 1, diverge.',
            ),
            ('e^(-s*x)*sin(x)', '0', 'oo', '1/(s^2 + 1)', 'La integral es 1/(s² + 1) si s > 0. Si s ≤ 0, diverge.'),
            ('sqrt(r^2-x^2)', '-r', 'r', 'pi*r^2/2', 'La integral es π·r²/2 si r ≥ 0. Si r < 0, es −π·r²/2.'),
            ('a^x', '0', '1', '(a - 1)/log(a)', 'La integral es (a − 1)/ln a si a > 0 y a ≠ 1. Si a = 1, es 1.'),
            (
                'abs(x-a)',
                '0',
                '1',
                'a - 1/2',
                'La integral es a − 1/2 si a ≥ 1. Si 0 ≤ a < 1, es a² − a + 1/2. Si a < 0, es 1/2 − a.',
            ),
            ('1/x', '1', 'x', 'log(x)', 'La integral es ln x si x > 0. Si x ≤ 0, diverge.'),
            ('sin(x)/x', '0', 't', 'Si(t)', ''),
            ('tan(x)', '0', 'a', '-log(Abs(cos(a)))', 'El resultado vale si la función es continua entre 0 y a.'),
            ('x^(2n)', '-1', '1', '2/(2*n + 1)', 'El resultado vale si n es un número entero y n ≥ 0.'),
            ('(x-1)^n', '0', '1', '(-1)^n/(n + 1)', 'El resultado vale si n es un número entero y n ≥ 0.'),
        ]:
            with self.subTest(typed):
                self.check(ask('integrate', typed, var='x', lower=a, upper=b), text, warning)

    def test_a_letter_beside_a_wave(self):
        answer = ask('integrate', '1/(a+cos(x))', var='x', lower='0', upper='pi')
        self.assertEqual(answer['text'], 'pi/(sqrt(a - 1)*sqrt(a + 1))')
        self.assertIn('si a > 1', answer['warnings'][0])

    def test_limits_say_when_they_hold(self):
        for typed, point, text, warning in [
            ('(sin(t+x)-sin(t))/x', '0', 'cos(t)', ''),
            ('(a*sin(x)-x*e^x)/x^2', '0', '-1', 'El límite es −1 si a = 1. Si a ≠ 1, no existe.'),
            ('(x^2+a*x+b)/(x-1)', '1', 'a + 2', 'El límite es a + 2 si a + b = −1. Si a + b ≠ −1, no existe.'),
            ('(2x+1)/(a*x+3)', 'oo', '2/a', 'El límite es 2/a si a ≠ 0. Si a = 0, es ∞.'),
            ('sqrt(a*x^2+x)-x', 'oo', '1/2', 'El límite es 1/2 si a = 1. Si a > 1, es ∞. Si 0 ≤ a < 1, es −∞.'),
            ('(x^a+1)/(x^2+1)', 'oo', '0', 'El límite es 0 si a < 2. Si a = 2, es 1. Si a > 2, es ∞.'),
            ('a^x', 'oo', '0', 'El límite es 0 si 0 < a < 1. Si a = 1, es 1. Si a > 1, es ∞.'),
            ('Piecewise((a*x, x < 1), (x+1, True))', '1', '2', 'El límite es 2 si a = 2. Si a ≠ 2, no existe.'),
            (
                'sin(x)/x^n',
                '0',
                '0',
                'El límite es 0 si n < 1. Si n = 1, es 1. Si n > 1, es ∞. '
                'Es el límite por la derecha; por la izquierda depende de n.',
            ),
            ('m*g/k*(1-e^(-k*x/m))', 'oo', 'g*m/k', 'Se supone que g, k y m son positivas.'),
        ]:
            with self.subTest(typed):
                self.check(ask('limit', typed, var='x', point=point), text, warning)

    def test_limits_of_sequences_take_powers_of_negative_numbers(self):
        for typed, text, warning in [
            ('a^n', '0', 'El límite es 0 si −1 < a < 1. Si a = 1, es 1. Si a > 1, es ∞. Si a ≤ −1, no existe.'),
            ('(1+a/n)^n', 'exp(a)', ''),
            ('(a/2)^n', '0', 'El límite es 0 si −2 < a < 2. Si a = 2, es 1. Si a > 2, es ∞. Si a ≤ −2, no existe.'),
        ]:
            with self.subTest(typed):
                self.check(ask('limit', typed, var='n', point='oo'), text, warning)
        self.assertIn('depende de a', ask('limit', '(n+a)!/(n!*n^2)', var='n', point='oo')['error'])

    def test_the_letters_of_the_steps_are_none_of_the_question(self):
        for typed, text, warning in [
            ('y = t*ln(x)', '{exp(y/t)}', 'Vale si t ≠ 0.'),
            ('t*x^4 + u*x^2 = 0', '{0, sqrt(-u/t), -sqrt(-u/t)}', 'Vale si t ≠ 0 y −u/t ≥ 0.'),
            ('2x + a = 3', '{(3 - a)/2}', ''),
            ('c^2 = a^2 + x^2', '{sqrt(-a^2 + c^2), -sqrt(-a^2 + c^2)}', 'Vale si −a² + c² ≥ 0.'),
            ('A = P*(1 + x)^t', '{(A/P)^(1/t) - 1}', 'Se supone x + 1 > 0. Vale si P ≠ 0 y t ≠ 0.'),
        ]:
            with self.subTest(typed):
                self.check(ask('solve', typed, var='x'), text, warning)

        for typed, text in [
            ("y' = C*y", 'y = K*exp(C*x)'),
            ('dC/dt = k*(C_s - C), C(0) = C0', 'C = C_s + (C0 - C_s)*exp(-k*t)'),
            ('dV_C/dt = (V - V_C)/(R*C)', 'V_C = K*exp(-t/(C*R)) + V'),
            ('dB/dt = i*B', 'B = C*exp(i*t)'),
            ("y'' = C1", 'y = K_1*x + K_2 + C1*x^2/2'),
        ]:
            self.assertEqual(ask('dsolve', typed)['text'], text)
        said = '«i» es aquí una letra, no la unidad imaginaria.'
        for typed, warnings in [('dB/dt = i*B', [said]), ("y' = i*y", []), ("L*i' = E", ['Vale si L ≠ 0.'])]:
            self.assertEqual(ask('dsolve', typed)['warnings'], warnings)

    def test_an_integral_inside_a_line_keeps_its_cases_and_stays_a_decimal(self):
        answer = ask('evaluate', '2*integrate(e^(-a*x), x, 0, oo)')
        self.assertEqual(
            (answer['text'], answer['warnings']), ('2/a', ['La integral es 1/a si a > 0. Si a ≤ 0, diverge.'])
        )
        self.assertEqual(ask('evaluate', 'integrate(integrate(abs(x-y), y, 0, 1), x, 0, 1)')['text'], '1/3')
        self.assertEqual(ask('evaluate', '2*integrate(x^x, x, 0, 1)')['text'], '1.56686102142')
        # Its variable may be left out, as in a line of its own.
        self.assertEqual(ask('evaluate', '2*integrate(x^2, 0, 1)')['text'], '2/3')
        self.assertEqual(ask('evaluate', '1+integrate(a*x, a, 3)')['text'], 'a*(9 - a^2)/2 + 1')
        self.assertIn('dos límites', ask('evaluate', '2*integrate(x^2, x, 3)')['error'])

    def test_exceptions_without_end_are_not_passed_over(self):
        self.assertIn('depende de a', ask('limit', '(sin(a)+x)/x', var='x', point='0')['error'])


class LettersWithValues(unittest.TestCase):
    """A letter with a value stands for it, and the answer says so. Only x, y, z, t and a named variable stay letters."""

    def check(self, stored, *lines):
        defs = [{'name': name, 'params': [], 'body': body} for name, body in stored.items()]
        defs.append({'name': 'f', 'params': ['x'], 'body': 'a*x^2'})
        for op, typed, fields, text, *said in lines:
            with self.subTest(typed, stored=stored):
                answer = ask(op, typed, defs=defs, **fields)
                self.assertEqual((answer.get('text') or answer['error'], answer['warnings'][:1]), (text, said))

    def test_an_equation_is_about_the_letter_without_a_value_or_the_usual_one(self):
        self.check(
            {'a': '3', 'c': '1', 'x': '4', 'y': '3', 'g': '9.8', 'p': '2*a', 'q': '2*x + 1'},
            ('solve', 'a*x^2 = 48', {}, '{-4, 4}', 'Con a = 3.'),
            ('solve', 'd = sqrt(x^2 + y^2)', {}, '{5}', 'Con x = 4 e y = 3.'),
            ('solve', 'a*x + b*y = d', {}, '{(-3*b + d)/3}', 'Con a = 3 e y = 3.'),
            ('solve', 'x + y = 10, x - y = 2', {}, '{x = 6, y = 4}'),
            ('solve', 'a + c = 5, a - c = 1', {}, '{a = 3, c = 2}'),
            ('solve', 'x + y = g, x = y', {}, '{x = 49/10, y = 49/10}', 'Con g = 9.8.'),
            ('solve', 'p*x > 12', {}, 'x > 2', 'Con a = 3.'),
            ('solve', 'a*b = 12', {'var': 'a'}, '{12/b}', 'Vale si b ≠ 0.'),
            ('solve', 'a = 3', {}, 'True', 'Con a = 3.'),
            ('solve', 'a > c + 2', {}, 'False', 'Con a = 3 y c = 1.'),
            ('solve', 'derivar(x^2 - p*x) = 0', {}, '{3}', 'Con a = 3.'),
            ('solve', 'q = 9', {}, '{4}'),
            ('solve', 'q = 2x + 1', {}, '{9}', 'Con x = 4.'),
        )

    def test_a_formula_has_all_values_and_names_those_that_it_does_not_show(self):
        self.check(
            {'a': '3', 'x': '7', 's': 'a^2 + 1', 'A': 'x*(10 - x)', 'M': '[[a, 1], [1, a]]'},
            ('evaluate', '2*x + 1', {}, '15'),
            ('evaluate', '(a + b)^2', {}, '(b + 3)^2', 'Con a = 3.'),
            ('evaluate', 's', {}, '10', 'Con a = 3.'),
            ('evaluate', 'f(2)', {}, '12', 'Con a = 3.'),
            ('evaluate', 'A - A', {}, '0', 'Con x = 7.'),
            ('matrix', 'M', {'sub': 'det'}, '8', 'Con a = 3.'),
            ('matrix', '[[a, 0], [0, 2]]', {'sub': 'det'}, '6', 'Con a = 3.'),
            ('evaluate', '2 + diff(x^2)', {}, '2*x + 2'),
            ('evaluate', '2 + diff(x*exp(x))', {}, '(x + 1)*exp(x) + 2'),
            ('evaluate', "f'(x)", {}, '6*x', 'Con a = 3.'),
            ('define', None, {'name': 'r', 'params': [], 'body': 'a^2 + 1'}, 'r = a^2 + 1 = 10'),
        )

    def test_a_formula_under_x_y_z_or_t_is_told_where_it_counts(self):
        self.check(
            {'y': 'x^2', 't': '2*a', 'A': 'x*y', 'a': '3'},
            ('expand', '(x + y)^2', {}, 'x^4 + 2*x^3 + x^2', 'Con y = x^2.'),
            ('solve', 'x + y = 6', {}, '{-3, 2}', 'Con y = x^2.'),
            ('solve', 'x + y = 10, x - y = 2', {}, '{x = 6, y = 4}'),
            ('diff', 'A', {}, '3*x^2', 'Con y = x^2.'),
            ('summation', 'y', {'var': 'x', 'lower': '1', 'upper': '3'}, '14', 'Con y = x^2.'),
            ('diff', 'x*y', {'var': 'y'}, 'x'),
            ('evaluate', 'y', {}, 'x^2'),
            ('evaluate', '1 + integrate(y, y, 0, 2)', {}, '3'),
            ('evaluate', '2 + diff(x*y, y)', {}, 'x + 2'),
            ('evaluate', 'y + diff(x*y, y)', {}, 'x^2 + x', 'Con y = x^2.'),
            ('evaluate', 'A', {}, 'x^3', 'Con y = x^2.'),
            ('dsolve', "y' = 2", {}, 'y = C + 2*x'),
            ('dsolve', "y'(x) = 2*y(x)", {}, 'y = C*exp(2*x)'),
            ('laplace_steps', "y' + y = 1, y(0) = 0", {'sub': 'ivp'}, '1 - exp(-t)'),
            ('dsolve', "A'(x) = 3", {}, '{-1, 1}', 'Con y = x^2.'),
        )
        self.check({'a': '3', 'z': '2*a'}, ('evaluate', 'b*z', {}, '6*b', 'Con a = 3 y z = 2a.'))
        self.check(
            {'p': 'x^2 + 1', 'q': 'p*x'},
            ('summation', 'q', {'var': 'x', 'lower': '1', 'upper': '2'}, '12'),
            ('evaluate', 'q(2)', {}, '10', 'Es q con x = 2: el producto se escribe q·(2).'),
        )

    def test_what_is_derived_added_up_or_factored_keeps_its_variable(self):
        self.check(
            {'a': '3', 'k': '2', 'n': '12', 't': '5', 'x': '7', 'C': '5'},
            ('diff', 'f(x)', {}, '6*x', 'Con a = 3.'),
            ('diff', 'a^2', {}, '2*a'),
            ('diff', 'a', {}, '1'),
            ('diff', 't*x', {}, 't'),
            ('integrate', 'x^2', {'var': 'x', 'lower': '0', 'upper': 'a'}, '9', 'Con a = 3.'),
            ('limit', '(x^2 - t^2)/(x - t)', {'var': 'x', 'point': 't'}, '2*t'),
            ('summation', 'k', {'var': 'k', 'lower': '1', 'upper': 'n'}, '78', 'Con n = 12.'),
            ('dsolve', "y' = k*y", {}, 'y = C*exp(2*x)', 'Con k = 2.'),
            ('dsolve', "y' = C*y", {}, 'y = K*exp(5*x)', 'Con C = 5.'),
            ('dsolve', 'dn/da = k*n', {}, 'n = C*exp(2*a)', 'Con k = 2.'),
            ('factor', 't^2 - 25', {}, '(t - 5)*(t + 5)'),
            ('factor', 'n', {}, '2^2*3', 'Con n = 12.'),
            ('comb', 'C', {'sub': 'count', 'n': '10', 'r': '3'}, '120'),
            ('comb', '(x+1)^5', {'sub': 'binom', 'kind': 'termino', 'k': 'k'}, '5*x^4', 'Con k = 2.'),
            ('dsolve', "y' = y, y(a) = 1", {}, 'y = exp(x - 3)', 'Con a = 3.'),
            ('radicals', '(sqrt(x+4)-2)/x', {'sub': 'rationalize', 'side': 'num'}, '1/(sqrt(x + 4) + 2)'),
        )

    def test_lines_that_go_on_from_a_name_or_an_answer(self):
        n = [{'name': 'n', 'params': [], 'body': '5'}]
        answer = ask('solve', 'sin(x) = 1', defs=n, typed=True)
        self.assertEqual((answer['text'], answer['letters']), ('{pi/2 + 2*pi*n}', 'n'))
        for line, text in [('3 > 2', 'True'), ('2 + 2 = 5', 'False'), ('eq', '{-2, 2}')]:
            defs = [{'name': 'eq', 'params': [], 'body': 'x^2 = 4'}, {'name': 'x', 'params': [], 'body': '7'}]
            self.assertEqual(ask('evaluate', line, defs=defs, typed=True)['text'], text)
        self.assertEqual(ask('evaluate', '(pi/2 + 2*pi*n)/pi', letters='n', defs=n, typed=True)['letters'], 'n')
        self.assertEqual(ask('solve', 'V = i*R')['letters'], 'i')
        self.assertEqual(ask('solve', 'z = (xbar - m)/s', var='s')['warnings'], ['Vale si z ≠ 0 y m − x̄ ≠ 0.'])
        self.assertEqual(ask('evaluate', '(V/i)^2', letters='i', typed=True)['text'], 'V^2/i^2')

    def test_a_name_keeps_its_formula_also_where_x_has_no_place_in_it(self):
        defs = [{'name': name, 'body': body} for name, body in (('x', '0'), ('p', 'x^2+1'), ('q', '1/x=2'), ('a', '3'))]
        self.assertEqual(ask('evaluate', 'q', defs=defs, typed=True)['text'], '{1/2}')
        for typed, text, warning in [
            ('p(3)', '10', 'Es p con x = 3: el producto se escribe p·(3).'),
            ('p*(3)', '3', 'Con x = 0.'),
            ('a(3)', '9', ''),
        ]:
            with self.subTest(typed):
                answer = ask('evaluate', typed, defs=defs, typed=True)
                self.assertEqual((answer['text'], ' '.join(answer['warnings'])), (text, warning))
        kept = ask('define', name='u', body='1/x', defs=defs)
        self.assertEqual((kept['text'], len(kept['warnings'])), ('u = 1/x', 1))


class ForeignText(unittest.TestCase):
    def test_answers_in_the_words_of_the_library_are_refused(self):
        for text, warning in [
            ('zoo', ''),
            ('oo*sign(a)', ''),
            ('Sum(sin(k), (k, 1, n))', ''),
            ('Piecewise((1/a, a > 0), (oo, True))', ''),
            ('n', 'Converge solo si Or(n > 2, n < 0).'),
        ]:
            with self.subTest(text):
                self.assertFalse(fit_to_show({'ok': True, 'text': text, 'warnings': [warning]}, 'a*x')['ok'])

    def test_what_was_typed_may_come_back(self):
        self.assertTrue(ask('simplify', '2*sign(x)')['ok'])

    def test_unfit_steps_go_and_the_answer_stays(self):
        steps = [{'title': 'Límite', 'latex': r'\left(-\infty\right) \sqrt[3]{-1}'}]
        reply = fit_to_show({'ok': True, 'text': '3', 'steps': steps}, '')
        self.assertEqual((reply['text'], reply['steps']), ('3', []))


if __name__ == '__main__':
    unittest.main()
