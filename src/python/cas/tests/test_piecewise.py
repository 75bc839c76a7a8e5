import unittest

from asking import ask


def piecewise(pieces, breaks, sides=None):
    return ask('calc_lab', sub='piecewise', pieces=pieces, breaks=breaks, sides=sides)


class Piecewise(unittest.TestCase):
    def test_kinds_of_joins(self):
        for pieces, at, kind, marks in [
            (['x^2', '2x-1'], '1', 'Derivable en x = 1', [(1, 1, 'closed', 'derivable')]),
            (['-x', 'x'], '0', 'Punto anguloso (pico) en x = 0', [(0, 0, 'closed', 'pico')]),
            (['0', '1'], '0', 'No derivable en x = 0', [(0, 0, 'closed', 'salto'), (0, 1, 'open', '')]),
            (['cbrt(x)', 'x'], '0', 'No derivable en x = 0', [(0, 0, 'closed', 'cúspide')]),
            (['1/x', 'x'], '0', 'No derivable en x = 0', [(0, 0, 'open', '')]),  # f(0) is infinite: no closed point
            (['x/x', '1'], '0', 'No derivable en x = 0', [(0, 1, 'open', '')]),
        ]:
            with self.subTest(pieces):
                answer = piecewise(pieces, [at])
                self.assertEqual(answer['sections'][0]['steps'][-1]['title'], kind)
                self.assertEqual([(p['x'], p['y'], p['kind'], p['label']) for p in answer['plot']['points']], marks)

    def test_the_side_that_holds_the_break(self):
        answer = piecewise(['x', 'x^2+1'], ['0'], ['R'])
        self.assertEqual(answer['text'], 'Piecewise((x, x < 0), (x^2 + 1, x >= 0))')
        self.assertEqual(answer['plot']['points'][0]['y'], 1)
        self.assertEqual([curve['domain'] for curve in answer['plot']['curves']], [[None, 0], [0, None]])

    def test_refusals(self):
        for pieces, breaks, said in [
            (['x'], [], 'al menos dos tramos'),
            (['x', 'x', 'x'], ['2', '1'], 'orden creciente'),
            (['x', 'a'], ['1'], 'Cada tramo'),
        ]:
            with self.subTest(pieces):
                self.assertIn(said, piecewise(pieces, breaks)['error'])


if __name__ == '__main__':
    unittest.main()
