import unittest

from asking import ask, titles
from tv_core import parse, same_value


def lab(sub, expr=None, **fields):
    return ask('calc_lab', expr, sub=sub, **fields)


def related(expr, find, values, rates):
    return lab('related', expr, letters=[*{find, *values, *rates}], find=find, values=values, rates=rates)


class Tools(unittest.TestCase):
    def test_results(self):
        for at, (answer, wanted) in enumerate(
            [
                (lab('tangent', 'cbrt(x)', point='-8'), '1/12'),
                (lab('tangent', 'x*abs(x)', point='0'), '0'),
                (lab('linear', 'sqrt(x)', point='4', x1='4.1'), '2.025'),
                (lab('linear', 'cos(x)', point='pi/2'), 'pi/2 - x'),
                (lab('diff_def', 'x^3', point='2'), '12'),
                (lab('logdiff', 'x^sin(x)'), 'x^sin(x)*(cos(x)*ln(x) + sin(x)/x)'),
                (lab('higher', '1/(1-x)', order='7'), '5040/(1-x)^8'),
                (lab('higher', 'asec(x)', order='1'), '1/(abs(x)*sqrt(x^2-1))'),
                (lab('higher', 'x*coth(x)', order='1'), 'coth(x) - x/sinh(x)^2'),
                (lab('leibniz', kind='product', u='x^2', v='exp(x)', order='5'), '(x^2 + 10x + 20)*exp(x)'),
                (lab('leibniz', 'exp(-t^2)', lower='x', upper='2x'), '2exp(-4x^2) - exp(-x^2)'),
                (lab('leibniz', 'x*t^2', lower='x', upper='2x'), '28x^3/3'),
                (lab('implicit', 'x^3+y^3=6x*y'), '(2y - x^2)/(y^2 - 2x)'),
                (lab('param_diff', x='t^2', y='t^3-3t'), '(3t^2 - 3)/(2t)'),
                (lab('inverse_diff', 'sin(x)', value='1/2', a='-pi/2', b='pi/2'), '2/sqrt(3)'),
                (lab('inverse_diff', 'x^2+1', value='5', a='0'), '1/4'),
                (related('x^2+y^2=25', 'y', {'x': '3'}, {'x': '2'}), '-3/2'),
                (related('x/6=(x+y)/15', 'x', {}, {'y': '5'}), '10/3'),  # wherever the walker is
                (related('E=I*R', 'I', {'E': '12', 'R': '4'}, {'E': '0', 'R': '1'}), '-3/4'),
                (lab('kinematics', 't^3-6t^2+9t', a='0', b='5'), '28'),
                (lab('kinematics', 'abs(t-1)', a='0', b='3'), '3'),
                (lab('marginal', cost='0.01x^2+5x+200', point='100'), '7'),
            ]
        ):
            with self.subTest(at):
                self.assertTrue(same_value(parse(answer['text']), parse(wanted)), answer['text'])

    def test_lines_and_their_absence(self):
        for at, (answer, wanted) in enumerate(
            [
                (lab('tangent', 'abs(x)', point='0'), 'No hay tangente'),
                (lab('tangent', 'x^(2/3)', point='0'), 'No hay tangente'),
                (lab('tangent', 'sign(x)', point='0'), 'No hay tangente'),
                (lab('tangent', 'cbrt(x)', point='0'), 'Tangente: } x = 0'),
                (lab('tangent', 'x^2', point='1'), 'Tangente: } y = 2 x - 1'),
                (lab('implicit', 'x^2+y^2=25', px='5', py='0'), 'Tangente: } x = 5'),
                (lab('param_diff', x='t^3', y='t^3+1', point='0'), 'Tangente: } y = x + 1'),
                (lab('param_diff', x='t^2', y='t^3'), r'\frac{d^2y}{dx^2} = \frac{3}{4 t}'),
                (lab('inverse_diff', 'x^3', value='0'), 'no existe'),
                (lab('diff_def', 'abs(x)', point='0'), 'no existe'),
                (lab('marginal', cost='0.01x^2+5x+200', price='20-0.02x', point='100'), 'máxima en } x = 250'),
            ]
        ):
            with self.subTest(at):
                self.assertIn(wanted, answer['latex'])

    def test_the_definition_names_its_method(self):
        for expr, title in [
            ('1/x', 'Simplificar h'),
            ('sqrt(2x+1)', 'Multiplicar por el conjugado'),
            ('3cos(2x)', 'Diferencia de cosenos'),
            ('ln(2x)', 'Juntar los logaritmos'),
            ('x*exp(x)', 'Sumar y restar'),
            ('cbrt(x)', 'Usar a³ − b³'),
            ('tan(x)', 'Diferencia de tangentes'),
        ]:
            with self.subTest(expr):
                self.assertIn(title, titles(lab('diff_def', expr)['sections'][0]))

    def test_the_definition_does_without_what_it_proves(self):
        for expr in '1/sqrt(x) x*sqrt(x) sin(x)^2 2^x e^x ln(x) sec(x) e^x/x ln(cos(x)) sqrt(x^2+1) x^x abs(x) atan(x)'.split():
            for point in ({}, {'point': '1'}):
                with self.subTest(expr, **point):
                    answer = lab('diff_def', expr, **point)
                    told = ' '.join(titles(answer['sections'][0] if 'sections' in answer else answer))
                    self.assertNotRegex(told, 'Hôpital|reglas')

    def test_theorems_find_c_or_name_the_hypothesis_that_fails(self):
        for kind, expr, a, b, wanted in [
            ('rolle', 'sin(x)', '0', '2pi', 'pi/2; 3*pi/2'),
            ('rolle', 'abs(x)^3', '-1', '1', '0'),
            ('rolle', 'abs(x)', '-1', '1', 'no es derivable'),
            ('rolle', 'x^2', '0', '1', 'son distintos'),
            ('rolle', 'sqrt(x^2-1)', '-1', '1', 'no es continua'),
            ('mean', 'sqrt(x)', '0', '4', '1'),
            ('mean', 'cbrt(x)', '-1', '1', 'no es derivable'),
            ('bolzano', 'cos(x)-x', '0', '1', '0.739085133215'),
            ('bolzano', 'tan(x)', '1', '2', 'no es continua'),
            ('bolzano', 'x^2-1', '-2', '2', 'no tienen signos opuestos'),
        ]:
            with self.subTest(kind=kind, expr=expr):
                answer = lab('theorem', expr, kind=kind, a=a, b=b)
                if answer['text'] == 'no se aplica':
                    self.assertTrue(wanted.startswith(('no', 'son')) and wanted in answer['latex'], answer['latex'])
                else:
                    self.assertEqual(answer['text'], wanted)

    def test_optimum_in_an_open_interval(self):
        for expr, a, b, goal, wanted in [
            ('x+1/x', '0', 'oo', 'min', '1'),
            ('pi*x^2+16*pi/x', '0', 'oo', 'min', '2'),
            ('2*pi*x^2+2000/x', '0', 'oo', 'min', '5*2^(2/3)/pi^(1/3)'),
            ('x^4-2x^2', '-oo', 'oo', 'min', '-1; 1'),
            ('x^3-3x', '-2', '3', 'max', 'no hay'),
            ('x^3-3x', '-2', '2', 'max', '-1'),
            ('1/(x-1)^2', '0', '3', 'max', 'no hay'),
            ('abs(x-1)', '0', '3', 'min', '1'),
        ]:
            with self.subTest(expr=expr, b=b):
                self.assertEqual(lab('optimize', expr, a=a, b=b, goal=goal)['text'], wanted)

    def test_a_point_beside_the_curve_does_not_count(self):
        answer = lab('implicit', 'x^2+y^2=25', px='1', py='1')
        self.assertEqual(answer['text'], lab('implicit', 'x^2+y^2=25')['text'])
        self.assertIn('no está en la curva', answer['warnings'][-1])

    def test_refusals(self):
        for at, (answer, wanted) in enumerate(
            [
                (lab('logdiff', '(-2)^x'), 'no da una función real'),
                (lab('tangent', '(x^2-1)/(x-1)', point='1'), 'no está definida'),
                (lab('linear', 'abs(x)', point='0', x1='1'), 'no es derivable'),
                (lab('higher', 'x', order='1000'), 'entre 1 y 20'),
                (lab('inverse_diff', 'x^2', value='4'), 'varios puntos'),
                (lab('leibniz', '1/t^2', lower='-1', upper='x^2'), 'continuo'),
                (related('x^2+y^2=25', 'y', {'x': '3', 'y': '3'}, {'x': '2'}), 'no cumplen'),
                (related('V=r*h', 'V', {'r': '3', 'h': '3'}, {'r': '2'}), 'Falta h′'),
                (lab('kinematics', '1/(t-1)', a='0', b='3'), 'continua'),
            ]
        ):
            with self.subTest(at):
                self.assertIn(wanted, answer['error'])
