import unittest

from asking import ask, titles
from tavelo_cas import find
from tv_operations import OPERATIONS
from tv_board import plugged
from tv_core import UserError, parse, read_ode, same_value, steps_ending_in, sym, to_latex, to_text, value_at
from tv_patience import within


class Reading(unittest.TestCase):
    def test_what_a_text_means(self):
        for typed, meant in [
            ('3x^2y', '3*x^2*y'),
            ('2x(x+1)^2', '2*x*(x + 1)^2'),
            ('1/2x', 'x/2'),
            ('-x^2', '-x^2'),
            ('2^3^2', '512'),
            ('2x*y*pH', '2*pH*x*y'),
            ('1.5e3', '1500'),
            ('2e', '2*e'),
            ('5!', '120'),
            ('e^(i*pi)', '-1'),
            ('sqrt(x^2)', 'Abs(x)'),
            ('cbrt(-8)', '-2'),
            ('(-8)^(1/3)', '-2'),
            ('root(-32, 5)', '-2'),
            ('cbrt(x^3)', 'x'),
            ('[[1,2],[3,4]]^-1', 'Matrix([[-2, 1], [3/2, -1/2]])'),
            ('A^T', 'A^T'),
            ('log(8, 2)', '3'),
            ('log10(1000)', '3'),
            ('resolver([[2,1],[1,3]], [3,5])', 'Matrix([[4/5], [7/5]])'),
            ('theta*lambda', 'lambda*theta'),
            ('4∠(pi/2)', '4*i'),
            ('round(2.5) + round(-2.345, 2)', '13/20'),
            ('sum(1, 2, 3) + prod(2, 5) + mean([1, 2, 6])', '19'),
            ('std(4, 8, 6, 10)', '2*sqrt(15)/3'),
            ('median(1, 7, 3, 2)', '5/2'),
        ]:
            with self.subTest(typed):
                self.assertEqual(to_text(parse(typed)), meant)

    def test_the_variance_says_what_it_divides_by(self):
        self.assertEqual(len(ask('evaluate', 'std(4, 8) + varianza(1, 2)')['warnings']), 1)

    def test_energy_and_current_are_letters(self):
        for typed, found in [('E=m*c^2', '{E/c^2}'), ('V=m*I', '{V/I}')]:
            with self.subTest(typed):
                self.assertEqual(ask('solve', typed, var='m')['text'], found)
        self.assertEqual(ask('evaluate', 'e^(i*pi/2) + E')['text'], 'E + i')

    def test_a_typed_quotient_is_cancelled(self):
        for typed, found in [
            ('(x^3-8)/(x^2-4)', '(x^2 + 2*x + 4)/(x + 2)'),
            ('1/(1+1/x)', 'x/(x + 1)'),
            ('1/x + 1/(x+1)', '1/(x + 1) + 1/x'),
        ]:
            self.assertEqual(ask('evaluate', typed, typed=True)['text'], found)

    def test_nothing_typed_is_executed(self):
        for typed in [
            "__import__('os').system('x')",
            'x.subs',
            'lambda x: x',
            '"texto"',
            "open('x')",
            'exec(1)',
            'eval(x)',
            'x;y',
            'a := 3',
            'x if x else y',
            '[x for x in y]',
            '{x: 1}',
            'x@y',
            'print(1)',
            'f(x)=`ls`',
            'globals()',
            'Symbol(x)',
        ]:
            with self.subTest(typed):
                answer = ask('evaluate', typed)
                self.assertFalse(answer['ok'])
                self.assertRegex(answer['error'], r'^[A-ZÁÉÍÓÚ«¿].*[.)]$')

    def test_sizes_are_bounded(self):
        for typed in [
            '9^9^9',
            '10^100000',
            '99999!',
            '(1/3)^99999999',
            '(' * 200 + 'x' + ')' * 200,
            'x+' * 20000 + 'x',
            '2^(2^(2^(2^9)))',
        ]:
            with self.subTest(typed[:20]):
                self.assertFalse(ask('evaluate', typed)['ok'])
        self.assertEqual(len(ask('evaluate', '1000!')['text']), 2568)

    def test_faults_are_named(self):
        for typed, said in [
            ('(x+1', 'Falta cerrar'),
            ('x+1)', 'Sobra'),
            ('hola(3)', '«hola»'),
            ('f(2)', '«f» no está definida'),
            ('1/0', 'dividir entre cero'),
            ('sin()', 'paréntesis vacío'),
            ('2 3', 'Falta un signo'),
            ('', 'Escribe'),
            ('binomial(3)', 'necesita 2 argumentos'),
            ('[[1,2],[3]]', 'filas'),
        ]:
            with self.subTest(typed):
                self.assertIn(said, ask('evaluate', typed)['error'])

    def test_results_are_read_back(self):
        for typed in [
            'x^2*exp(-x)/3',
            'log(abs(x))',
            'sqrt(x)/(x+1)',
            'pi*e*x',
            '2*i+1',
            '[[1,x],[2,3]]',
            'x^(2/3)',
            '(1/2)^x',
            'max(x,1)',
            'erf(x)',
        ]:
            with self.subTest(typed):
                expression = parse(typed)
                self.assertEqual(parse(to_text(expression)), expression)

    def test_textbook_latex(self):
        for typed, latex in [
            ('ln(x)', r'\ln x'),
            ('sin(2x)', r'\sin 2 x'),
            ('sin(x)^2', r'\sin^{2} x'),
            ('sin(x^2)', r'\sin\left(x^{2}\right)'),
            ('atan(x)', r'\arctan x'),
            ('ln(abs(x))', r'\ln |x|'),
            ('cbrt(x^2)', r'\sqrt[3]{x^{2}}'),
            ('x*ln(10)', r'x \ln 10'),
            ('e^x*(x+1)', r'\left(x + 1\right) e^{x}'),
            ('1/sqrt(x)', r'\frac{1}{\sqrt{x}}'),
            ('2^x*x', r'x \cdot 2^{x}'),
        ]:
            with self.subTest(typed):
                self.assertEqual(to_latex(parse(typed)), latex)

    def test_input_is_shown_as_typed(self):
        for typed, latex in [
            ('sin(pi/6)', r'\sin\left(\frac{\pi}{6}\right)'),
            ('3(x-2)=x/2+4', r'3 \left(x - 2\right) = \frac{x}{2} + 4'),
            ('5!', '5!'),
            ('diff(x^3, x)', r'\frac{d}{dx} x^{3}'),
            ('root(x, 4)', r'\sqrt[4]{x}'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('evaluate', typed)['inputLatex'], latex)

    def test_differential_equations(self):
        equation = read_ode("y'' + 2y = sin(x), y(0) = 1, y'(0) = 0")
        self.assertEqual([str(f) for f in equation.functions], ['y(x)'])
        self.assertEqual(sorted(equation.conditions.values()), [0, 1])
        self.assertEqual(read_ode('dy/dx = x*y').equations, read_ode("y' = x*y").equations)
        self.assertEqual(read_ode('d^2y/dt^2 = -y').variable, sym('t'))
        self.assertEqual(read_ode("P' = P(1-P)").equations, read_ode("P' = P*(1-P)").equations)
        self.assertEqual(read_ode('(2x*y+3)dx + (x^2-2y)dy = 0').differentials, (parse('2x*y+3'), parse('x^2-2y')))
        with self.assertRaises(UserError):
            read_ode('x^2 = 4')


class Answering(unittest.TestCase):
    def test_definitions_and_bound_variables(self):
        defs = [
            {'name': 'f', 'params': ['x'], 'body': 'x^2+a'},
            {'name': 'a', 'params': [], 'body': '5'},
            {'name': 'x', 'params': [], 'body': '7'},
        ]
        self.assertEqual(ask('evaluate', 'f(3)', defs=defs)['text'], '14')
        self.assertEqual(ask('evaluate', "f'(3)", defs=defs)['text'], '6')
        self.assertEqual(ask('dsolve', "f'(3)", defs=defs)['text'], '6')  # how the notebook sends a line with a prime
        self.assertEqual(ask('diff', 'f(x)', var='x', defs=defs)['text'], '2*x')
        self.assertEqual(ask('evaluate', '2*x + integrate(x, x, 0, 2)', defs=defs)['text'], '16')
        self.assertIn(
            'se usa a sí misma', ask('evaluate', 'b', defs=[{'name': 'b', 'params': [], 'body': 'b+1'}])['error']
        )

    def test_an_operation_has_letters_of_its_own_whatever_was_stored(self):
        stored = {'a': '2', 'n': '5', 'p': 'x+7', 's': '4', 't': '2', 'x': '7', 'y': '3', 'z': '1+i'}
        defs = [{'name': name, 'params': [], 'body': body} for name, body in stored.items()]
        for op, typed, fields, text in [
            ('dsolve', "y' = a*x*y", {}, 'y = C*exp(x^2)'),
            ('dsolve', '(2*x*y+3) dx+(x^2-2*y) dy=0', {}, 'x^2*y + 3*x - y^2 = C'),
            ('laplace_steps', "y' = t", {'sub': 'ivp', 'ics': 'y(0)=0'}, 't^2/2'),
            ('transform', 'exp(-a*t)', {'kind': 'laplace'}, '1/(s + 2)'),
            ('transform', '1/(s^2+1)', {'kind': 'ilaplace'}, 'sin(t)'),
            ('transform', 'exp(-x^2)', {'kind': 'fourier'}, 'sqrt(pi)*exp(-omega^2/4)'),
            ('transform', 'a^n', {'kind': 'z'}, 'z/(z - 2)'),
            ('calc_lab', 'n/(n+1)', {'sub': 'sequence'}, '1'),
            ('discrete', '1/(1-x)^2', {'sub': 'genfunc'}, 'n + 1'),
            ('prog', '1/2, 2/3, 3/4, 4/5', {'sub': 'guess'}, 'n/(n + 1)'),
            ('complex_an', 'x^2-y^2', {'sub': 'harmonic'}, '2*x*y'),
            ('apart', '1/(x^2+x)', {}, '-1/(x + 1) + 1/x'),
            ('factor', 'x^2-a^2', {}, '(x - 2)*(x + 2)'),
            ('factor', 't', {}, '2'),
            ('simplify', 'z^2', {}, 'z^2'),
            ('gcd', 's, 6', {}, '2'),
            ('gcd', 'x, -14', {}, '7'),
            ('gcd', 'x, p', {}, '7'),
            ('lcm', 'x, y', {}, '21'),
            ('expand', '(x+y)^2', {}, 'x^2 + 2*x*y + y^2'),
            ('simplify', '(x^2-1)/(x-1)', {}, 'x + 1'),
            ('gcd', 'x^2-1, x^2+2*x+1', {}, 'x + 1'),
            ('comb', '(x+a)^2', {'sub': 'binom'}, 'x^2 + 4*x + 4'),
            ('evaluate', 'grad(a*x*y)', {}, 'Matrix([[2*y, 2*x]])'),
            ('evaluate', 'div(x, y, z)', {}, '3'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask(op, typed, defs=defs, **fields).get('text'), text)
        for op, typed, var, said in [
            ('solve', '2*x + y = 7', 'y', ['Con x = 7.']),
            ('diff', 'a*x*y', 'y', ['Con a = 2.']),
            ('factor', 'x^2-n^2', None, ['Con n = 5.']),
        ]:
            self.assertEqual(ask(op, typed, var=var, defs=defs)['warnings'], said)

    def test_a_name_that_holds_a_formula_stands_for_it(self):
        for others in [], [{'name': 'x', 'params': [], 'body': '7'}]:
            defs = [{'name': 'y', 'params': [], 'body': 'x^2-4'}, *others]
            for op, typed, text in [
                ('diff', 'y', '2*x'),
                ('integrate', 'y', 'x^3/3 - 4*x'),
                ('factor', 'y', '(x - 2)*(x + 2)'),
                ('solve', 'y=0', '{-2, 2}'),
                ('dsolve', '(2*x*y+3) dx+(x^2-2*y) dy=0', 'x^2*y + 3*x - y^2 = C'),
                ('evaluate', 'diff(y) + 1', '2*x + 1'),
                ('evaluate', 'grad(x^2*y)', 'Matrix([[2*x*y, x^2]])'),  # of the plane, where y is the other variable
                ('evaluate', 'laplaciano(y)', '2'),
            ]:
                with self.subTest(typed, others=others):
                    self.assertEqual(ask(op, typed, defs=defs).get('text'), text)

    def test_a_name_beside_its_own_formula_is_a_letter(self):
        for typed, var, stored, text in [
            ('E = m*L^2', 'm', {}, '{E/L^2}'),
            ('L^2*m = E', 'm', {'L': '2'}, '{E/4}'),
            ('E = 20', 'm', {'L': '2'}, '{5}'),
        ]:
            defs = [{'name': name, 'params': [], 'body': body} for name, body in {'E': 'm*L^2', **stored}.items()]
            self.assertEqual(ask('solve', typed, var=var, defs=defs).get('text'), text)

    def test_a_name_of_several_letters_stands_apart_from_other_factors(self):
        for typed, latex in [
            ('PN*ROE', r'\mathrm{PN} \cdot \mathrm{ROE}'),
            ('2*BN*c/PN', r'\frac{2 \mathrm{BN} \cdot c}{\mathrm{PN}}'),
            ('VA*(n+1)', r'\mathrm{VA} \cdot \left(n + 1\right)'),
            ('DeltaT*c*m', r'\Delta T \cdot c m'),
            ('2*E_p*g*h', r'2 E_{p} g h'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('evaluate', typed)['latex'], latex)

    def test_a_definition_is_kept_only_when_it_works(self):
        self.assertEqual(
            ask('define', name='f', params=['x'], body='x^4-x^3')['latex'], r'f\left(x\right) = x^{4} - x^{3}'
        )
        self.assertTrue(ask('define', name='E', params=[], body='[[1,2],[3,4]]')['ok'])
        seven = [{'name': 'x', 'params': [], 'body': '7'}]
        self.assertEqual(ask('define', name='eq', params=[], body='x^2=4', defs=seven)['text'], 'eq: x^2 = 4')
        for name, params, body in [
            ('pi', [], '3'),
            ('a', [], 'a+1'),
            ('2f', [], '1'),
            ('g', ['x'], 'x +'),
            ('sin', ['x'], 'x'),
            ('a', [], ''),
        ]:
            with self.subTest(name=name, body=body):
                self.assertFalse(ask('define', name=name, params=params, body=body)['ok'])

    def test_a_matrix_called_e_does_not_change_euler(self):
        defs = [{'name': 'E', 'params': [], 'body': '[[1,2],[3,4]]'}]
        self.assertEqual(ask('evaluate', 'e*2', defs=defs)['text'], '2*e')

    def test_angle_units(self):
        self.assertEqual(ask('evaluate', 'sin(30)', angle='deg')['text'], '1/2')
        self.assertEqual(ask('evaluate', '5∠90', angle='deg')['text'], '5*i')
        self.assertEqual(ask('evaluate', 'atan(1)', angle='grad')['text'], '50')
        self.assertEqual(ask('evaluate', 'sin(x)+asin(x)', angle='deg')['text'], 'asin(x) + sin(x)')
        self.assertEqual(ask('diff', 'sin(x)', angle='deg')['text'], 'pi*cos(x)/180')

    def test_only_typed_angles_are_converted_and_the_answer_names_its_unit(self):
        sine = [{'name': 'f', 'params': ['x'], 'body': 'sin(x)'}]
        for op, expr, fields, text, unit in [
            ('dsolve', "y''+4*y=0", {}, 'y = C_1*cos(2*x) + C_2*sin(2*x)', 'rad'),
            ('dsolve', "y''+4*y=0", {'defs': sine}, 'y = C_1*cos(2*x) + C_2*sin(2*x)', 'rad'),
            ('integrate', '1/(1+x^2)', {}, 'atan(x)', 'rad'),
            ('integrate', '1/(1+x^2)', {'lower': '0', 'upper': '1'}, 'pi/4', None),
            ('diff', 'sin(x)', {}, 'pi*cos(x)/180', 'deg'),
            ('diff', 'f(x)', {'defs': sine}, 'pi*cos(x)/180', 'deg'),
            ('limit', 'sin(x)/x', {'var': 'x', 'point': '0'}, 'pi/180', 'deg'),
            ('solve', 'sin(x) = 1/2', {}, '{30 + 360*n, 150 + 360*n}', 'deg'),
            ('evaluate', 'sin(30)', {}, '1/2', None),
            ('evaluate', 'cosh(0) + 45°', {}, '46', None),
            ('simplify', 'sin(x)^2 + cos(x)^2', {}, '1', None),
            ('simplify', 'sin(90 - x)', {}, 'cos(x)', 'deg'),
        ]:
            with self.subTest(expr, **fields):
                answer = ask(op, expr, angle='deg', **fields)
                self.assertEqual((answer['text'], answer.get('angle')), (text, unit))
        self.assertNotIn('angle', ask('diff', 'sin(x)'))

    def test_decimal_values(self):
        for typed, numeric in [
            ('sqrt(2)', '1.41421356237'),
            ('1/3', '0.333333333333'),
            ('10^20/3', '3.33333333333e+19'),
            ('sqrt(-4)', '2i'),
            ('(1+2i)/4', '0.25 + 0.5i'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('evaluate', typed)['numeric'], numeric)

    def test_solutions_have_the_decimals_of_their_formula(self):
        self.assertEqual(ask('solve', '5^(4*x^3) = 3/2')['numeric'], '0.397868682853')
        self.assertEqual(ask('evaluate', 'pi*x', mode='decimal')['text'], '3.14159265359*x')

    def test_values_in_the_real_reading(self):
        x = sym('x')
        self.assertAlmostEqual(value_at(parse('cbrt(x)'), {x: -8.0}), -2)
        self.assertIsNone(value_at(parse('1/x'), {x: 0.0}))
        self.assertTrue(same_value(parse('sin(x)^2'), parse('1-cos(x)^2')))
        self.assertFalse(same_value(parse('sin(x)'), parse('x')))

    def test_a_number_is_put_into_a_formula_with_its_brackets(self):
        x = parse('x')
        for formula, number, latex in [
            ('x^2+1', '3/2', r'\left(\frac{3}{2}\right)^{2} + 1'),
            ('5-x', '-2', r'5 - \left(-2\right)'),
            ('3x', '1/2', r'3 \left(\frac{1}{2}\right)'),
            ('sin(2x)', '-1', r'\sin \left(2 \left(-1\right)\right)'),
            ('x/2+sqrt(x)', '3', r'\frac{3}{2} + \sqrt{3}'),
        ]:
            with self.subTest(formula):
                self.assertEqual(plugged(parse(formula), x, parse(number)), latex)

    def test_steps_that_end_elsewhere_are_not_shown(self):
        steps = [{'title': 'x', 'latex': r'\begin{aligned}&f\\ &= x + 1\end{aligned}'}]
        self.assertEqual(steps_ending_in(steps, 'x + 1'), steps)
        self.assertEqual(steps_ending_in(steps, 'x + 2'), [])
        self.assertEqual(steps_ending_in(steps, '1'), [])  # only a part of it

    def test_every_operation_has_its_function(self):
        for name, operation in OPERATIONS.items():
            with self.subTest(name):
                self.assertTrue(callable(find(operation.module, f'op_{name.split("/")[0]}')))

    def test_unknown_operations(self):
        self.assertEqual(ask('ping')['sympy'][:2], '1.')
        self.assertFalse(ask('nada', 'x')['ok'])
        self.assertEqual(ask('calc_lab', sub='foo')['error'], 'Herramienta de cálculo desconocida: foo')


class Algebra(unittest.TestCase):
    def test_plain_operations(self):
        for op, typed, text in [
            ('evaluate', 'sin(x)^2+cos(x)^2', '1'),
            ('evaluate', 'x/(x+1)+1/(x+1)', '1'),
            ('evaluate', 'x-x', '0'),
            ('evaluate', '(x+1)^2-x^2', '2*x + 1'),
            ('simplify', '(x^2-1)/(x-1)', 'x + 1'),
            ('simplify', '1/x+1/(x+1)', '(2*x + 1)/(x*(x + 1))'),
            ('simplify', 'ln(x^2)-ln(x)', 'log(x)'),
            ('simplify', 'log10(x)+log10(y)', 'log(x*y)/log(10)'),
            ('expand', '(2x-3)^3', '8*x^3 - 36*x^2 + 54*x - 27'),
            ('factor', 'x^3-x', 'x*(x - 1)*(x + 1)'),
            ('factor', '360', '2^3*3^2*5'),
            ('gcd', '12, 18', '6'),
            ('lcm', '4, 6, 10', '60'),
            ('gcd', 'x^2-1, x^2+2x+1', 'x + 1'),
            ('factorint', '-12', '-2^2*3'),
            ('nsimplify', '0.333333333', '1/3'),
            ('nsimplify', '1.41421356', 'sqrt(2)'),
            ('nsimplify', 'sqrt(2)+0.5', '1/2 + sqrt(2)'),
            ('nsimplify', '0.2588190451', '-sqrt(2)/4 + sqrt(6)/4'),
            *(('nsimplify', *own) for own in [  # their own fractions, whatever comes near them
                ('0.123456789', '123456789/1000000000'),
                ('9.80665', '196133/20000'),
                ('0.12345', '2469/20000'),
                ('6.62607015', '132521403/20000000'),
                ('1.00001', '100001/100000'),
            ]),
            ('isprime', '2^61-1', '2305843009213693951 es primo'),
            ('isprime', '91', '91 no es primo'),
        ]:
            with self.subTest(op=op, typed=typed):
                self.assertEqual(ask(op, typed)['text'], text)

    def test_partial_fractions(self):
        answer = ask('apart', '(x^2+7)/(x*(x-1)^2)', var='x')
        self.assertEqual(
            titles(answer), ['Plantear las fracciones', 'Quitar denominadores', 'Hallar A y C', 'Hallar B', 'Sustituir']
        )
        self.assertEqual(answer['latex'], r'\frac{7}{x} - \frac{6}{x - 1} + \frac{8}{\left(x - 1\right)^{2}}')
        for typed in [
            '1/(x*(x^2+1))',
            '(x^3+1)/(x^2-4)',
            '1/(2x^2+3x+1)',
            'x^4/(x^4-1)',
            '1/(x^2-a^2)',
            '(x^2+2x+3)/((x^2+1)(x^2+4))',
        ]:
            with self.subTest(typed):
                answer = ask('apart', typed, var='x')
                self.assertTrue(same_value(parse(answer['text']), parse(typed)))
                self.assertTrue(answer['steps'])


class Patience(unittest.TestCase):
    def test_an_outer_limit_ends_the_inner_ones(self):
        def endless():
            while True:
                within(60, spin)

        def spin():
            while True:
                (lambda: None)()

        self.assertEqual(within(0.05, endless, 'outer'), 'outer')
        self.assertEqual(within(60, lambda: [within(0.05, spin, 'inner') for _ in range(2)]), ['inner', 'inner'])


if __name__ == '__main__':
    unittest.main()
