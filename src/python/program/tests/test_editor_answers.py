import json
import unittest

import intel


def ask(question, marked):
    """Asks at the place of the bar."""
    before = marked[: marked.index('|')].split('\n')
    return json.loads(question(marked.replace('|', ''), len(before), len(before[-1])))


class EditorAnswers(unittest.TestCase):
    @classmethod
    def setUpClass(cls):
        if not intel.jedi:
            intel.install('/lib/intel.zip')

    def test_completions(self):
        for marked, wanted in [
            ('PRI|', 'print'),
            ('import math\nmath.sq|', 'sqrt'),
            ('import random\nrandom.randi|', 'randint'),
            ('import sympy as sp\nsp.integ|', 'integrate'),
            ('from sympy import Symbol\nx = Symbol("x")\nx.sub|', 'subs'),
            ('import tavelo\ntavelo.|', 'plot'),
            ('años = [1]\naños.app|', 'append'),
        ]:
            with self.subTest(marked):
                self.assertIn(wanted, [item['name'] for item in ask(intel.complete, marked)])
        self.assertIn('append(', json.loads(intel.resolve(0))['detail'])
        self.assertEqual(intel.resolve(1), 'null')

    def test_signature_and_hover(self):
        code = 'def a(a, ab=2):\n    "%s"\n' % ('d' * 2501)
        (found,) = ask(intel.signatures, code + 'a(1, |')
        self.assertEqual((found['label'], found['params'], found['index']), ('a(a, ab=2)', [[2, 3], [5, 9]], 1))
        self.assertEqual(found['doc'], 'd' * 2500 + '…')
        self.assertIn('square root', ask(intel.hover, 'import math\nmath.sq|rt')['doc'])
        self.assertEqual(ask(intel.hover, 'whi|le True: pass')['type'], 'palabra clave')
        self.assertIn('diff(', ask(intel.signatures, 'import sympy\nsympy.diff(|')[0]['label'])

    def test_diagnostics(self):
        for code, wanted in [
            ('if 1\n  pass', (1, 5, 'error', 'Faltan los dos puntos (:) al final de la línea.')),
            ('print("ñé", y)', (1, 13, 'error', '«y» no está definido.')),
            ('\nimport os', (2, 1, 'warning', '«os» se importa, pero no se usa.')),
            ('x = 1\0', (1, 1, 'error', 'El programa contiene un carácter nulo.')),
            ('p, q = 1,2\nr = (1,2)\nh = 2,5*p', (3, 5, 'warning', 'Con coma son dos números. Los decimales llevan punto.')),
            ('print("%d %d" % (1,))', (1, 7, 'warning', 'El formato tiene 2 hueco(s) y recibe 1 valor(es).')),
        ]:
            with self.subTest(code):
                (found,) = json.loads(intel.diagnose(code))
                self.assertEqual((found['line'], found['col'], found['severity'], found['message']), wanted)
