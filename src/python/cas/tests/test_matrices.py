import random
import unittest

from asking import ask, titles

from tv_core import parse


def matrix(sub, rows, **fields):
    return ask('matrix', str(rows), sub=sub, **fields)


class Matrices(unittest.TestCase):
    def test_exponential_is_real_and_solves_its_equation(self):
        for rows in ['[[1,1],[1,0]]', '[[1,-2,0],[3,2,0],[1,1,3]]', '[[0,-2,1,0],[2,0,0,1],[0,0,0,-2],[0,0,2,0]]']:
            text = ask('evaluate', f'exp(t*{rows})')['text']
            self.assertNotRegex(text, r'\bi\b|re\(|im\(')
            found, t = parse(text), parse('t')
            self.assertEqual(found.subs(t, 0).expand(), parse(rows) ** 0)
            self.assertTrue((found.diff(t) - parse(rows) * found).expand().is_zero_matrix, rows)

    def test_published_examples(self):
        for sub, rows, expected in [
            ('det', '[[2,1,0],[1,3,4],[0,2,5]]', '9'),
            ('det', '[[1,2],[2,4]]', '0'),
            ('det', '[[2-lamda,1],[1,2-lamda]]', 'lamda^2 - 4*lamda + 3'),
            ('inv', '[[4,3],[2,2]]', 'Matrix([[1, -3/2], [-1, 2]])'),
            ('rref', '[[1,2,-1],[2,3,1],[1,1,2]]', 'Matrix([[1, 0, 5], [0, 1, -3], [0, 0, 0]])'),
            ('rank', '[[1,2,3],[2,4,6],[1,0,1]]', '2'),
            ('rank', '[[sin(t)^2,1-cos(t)^2],[1,1]]', '1'),
            ('rank', '[[sqrt(3+2sqrt(2)),1+sqrt(2)],[1,1]]', '1'),
            ('rank', '[[a,1],[1,a],[1,2]]', '2'),  # no value makes all its minors 0
            ('rank', '[[m,1,1],[1,m,1],[1,1,m]]', 'si m != -2, m != 1: 3; si m = -2: 2; si m = 1: 1'),
            ('transpose', '[[1,2,3],[4,5,6]]', 'Matrix([[1, 4], [2, 5], [3, 6]])'),
            ('adj', '[[1,2],[3,4]]', 'Matrix([[4, -2], [-3, 1]])'),
            ('cofactors', '[[1,2],[3,4]]', 'Matrix([[4, -3], [-2, 1]])'),
            ('minors', '[[1,2],[3,4]]', 'Matrix([[4, 3], [2, 1]])'),
            ('charpoly', '[[4,1],[2,3]]', 'lamda^2 - 7*lamda + 10'),
            ('eigenvals', '[[4,1],[2,3]]', '{2, 5}'),
            ('eigenvals', '[[0,-1],[1,0]]', '{-i, i}'),
            ('eigenvals', '[[a,1],[1,a]]', '{a - 1, a + 1}'),
            ('eigenvals', '[[1,sqrt(2)],[sqrt(2),0]]', '{-1, 2}'),
            ('eigenvals', '[[0,-i],[i,0]]', '{-1, 1}'),
            ('eigenvects', '[[0,-i],[i,0]]', '{-1: (i, 1); 1: (-i, 1)}'),
            ('eigenvects', '[[2,1,1],[1,2,1],[1,1,2]]', '{1: (-1, 1, 0), (-1, 0, 1); 4: (1, 1, 1)}'),
        ]:
            with self.subTest(f'{sub} {rows}'):
                answer = matrix(sub, rows)
                self.assertEqual((answer['text'], answer['warnings']), (expected, []))
                self.assertIn(answer['latex'], answer['steps'][-1]['latex'])

    def test_a_determinant_is_told_in_the_way_that_was_chosen(self):
        rows = '[[1,a,0],[0,1,2],[3,0,1]]'
        self.assertEqual(
            titles(matrix('det', rows, way='sarrus')), ['Diagonales que bajan', 'Diagonales que suben', 'Restar']
        )
        told = matrix('det', rows, way='columna 2')
        self.assertEqual(titles(told), ['Desarrollar por la columna 2', 'Calcular los menores'])
        self.assertTrue(told['steps'][-1]['latex'].endswith(f'= {told["latex"]}'))
        self.assertEqual(titles(matrix('det', '[[0,a],[0,1]]', way='columna 1')), ['La columna 1 es de ceros'])
        self.assertIn('3 × 3', matrix('det', '[[a,1],[1,1]]', way='sarrus')['error'])

    def test_vectors_of_a_matrix_whose_reduction_cancels_huge_terms(self):
        rows = parse(
            '[[611,196,-192,407,-8,-52,-49,29],[196,899,113,-192,-71,-43,-8,-44],[-192,113,899,196,61,49,8,52],'
            '[407,-192,196,611,8,44,59,-23],[-8,-71,61,8,411,-599,208,208],[-52,-43,49,44,-599,411,208,208],'
            '[-49,-8,8,59,208,208,99,-911],[29,-44,52,-23,208,208,-911,99]]'
        )
        answer = matrix('eigenvects', rows.tolist())
        self.assertEqual(answer['warnings'], [])
        pairs = [part.split(': ') for part in answer['text'].strip('{}').split('; ')]
        vectors = [(parse(value), column) for value, text in pairs for column in text.strip('()').split('), (')]
        self.assertEqual(len(vectors), 8)
        for value, column in vectors:
            v = parse(f'[{column}]').reshape(8, 1)
            self.assertTrue((rows * v - value * v).expand().is_zero_matrix, value)

    def test_inverses_and_determinants_by_multiplying(self):
        chance = random.Random(1)
        for size in (2, 3, 4, 5, 7):
            a, b = ([[chance.randint(-4, 4) for _ in range(size)] for _ in range(size)] for _ in range(2))
            product = [[sum(x * y for x, y in zip(row, column)) for column in zip(*b)] for row in a]
            with self.subTest(size):
                one, other, both = (int(matrix('det', rows)['text']) for rows in (a, b, product))
                self.assertEqual(one * other, both)
                self.assertNotEqual(one, 0)
                inverse = parse(matrix('inv', a)['text'])
                self.assertEqual(
                    (parse(str(a)) * inverse).tolist(), [[int(i == j) for j in range(size)] for i in range(size)]
                )

    def test_lines_with_matrices(self):
        for typed, expected in [
            ('resolver([[2,1],[1,3]], [3,5])', 'Matrix([[4/5], [7/5]])'),
            ('resolver([[1,1],[2,2]], [2,4])', 'Matrix([[2 - x_2], [x_2]])'),
            ('resolver(V^2-4, V)', '{-2, 2}'),  # without matrices: an equation and its unknown
            ('2*resolver([[2,0],[0,1]], [2,3])', 'Matrix([[2], [6]])'),
            ('abs([[1,2],[3,4]])', '-2'),
            ('abs([3,-4])', '5'),
        ]:
            with self.subTest(typed):
                self.assertEqual(ask('evaluate', typed)['text'], expected)
        for typed, reason in [
            ('resolver([[1,1],[2,2]], [2,5])', 'no tiene solución'),
            ('abs([[1,2,3],[4,5,6]])', 'cuadrada'),
        ]:
            self.assertIn(reason, ask('evaluate', typed)['error'])

    def test_eigenvalues_without_a_formula(self):
        answer = matrix('eigenvals', '[[1,2,3],[0,1,4],[5,6,0]]')
        values = [float(value) for value in answer['text'][1:-1].split(', ')]
        self.assertAlmostEqual(sum(values), 2, 9)  # the trace
        self.assertAlmostEqual(values[0] * values[1] * values[2], 1, 9)  # the determinant

    def test_results_with_a_letter_state_their_condition(self):
        inverse = matrix('inv', '[[1,0,-1],[0,m,3],[4,1,-m]]')
        self.assertEqual(inverse['warnings'], ['Existe solo si m ≠ 1 y m ≠ 3.'])
        self.assertIn('m ≠ 1 y m ≠ 3', inverse['steps'][0]['why'])
        self.assertIn('m ≠ −1 y m ≠ 1', matrix('rref', '[[1,m],[m,1]]')['warnings'][0])
        for rows, condition in [
            ('[[1,a],[0,1]]', 'Vale si a ≠ 0.'),
            ('[[1,0,0],[m,2,0],[1,1,m]]', 'Vale si m ≠ 2.'),  # at 1 two values meet, with independent vectors
            ('[[m,m],[1,1]]', 'Vale si m ≠ −1.'),
            ('[[1,a],[b,1]]', 'Vale si a ≠ 0 y b ≠ 0.'),
            ('[[a,b],[b,a]]', ''),
            ('[[-1,-2],[1,-m]]', 'Vale si m ≠ 1 − 2·√2 y m ≠ 1 + 2·√2.'),
        ]:
            with self.subTest(rows):
                self.assertEqual(([''] + matrix('eigenvects', rows)['warnings'])[-1], condition)
        self.assertIn('si a = -1: {}', ask('evaluate', 'resolver([[a,1],[1,a]], [1,1])')['text'])

    def test_refusals(self):
        self.assertIn('depende de sus valores', ask('solve', 'rank([[1,m],[m,1]]) = 1', var='x')['error'])
        self.assertIn('cuadradas', matrix('det', '[[1,2,3],[4,5,6]]')['error'])
        self.assertIn('no tiene inversa', matrix('inv', '[[1,2],[2,4]]')['error'])
        self.assertIn('Escribe una matriz', matrix('det', '5')['error'])
        self.assertIn('forma exacta', matrix('eigenvects', '[[1,0,-1,0],[0,m,1,-1],[-1,1,2,0],[0,-1,0,1]]')['error'])
        self.assertEqual(
            matrix('eigenvects', '[[1,1],[0,1]]')['warnings'],
            ['A no es diagonalizable: le faltan vectores propios independientes.'],
        )

    def test_steps_of_a_reduction(self):
        answer = matrix('rref', '[[1,2,-1],[2,3,1],[1,1,2]]')
        self.assertEqual(
            titles(answer),
            [
                'Ceros bajo el primer pivote',
                'Ceros bajo el segundo pivote',
                'Pivote igual a 1',
                'Ceros sobre el segundo pivote',
            ],
        )
        self.assertTrue(answer['steps'][0]['latex'].startswith(r'\xrightarrow[F_{3} - F_{1}]{F_{2} - 2 F_{1}}'))


if __name__ == '__main__':
    unittest.main()
