import unittest

import flow


def arrows(code, scope=None):
    graph = flow.build(code, scope)
    label = {node['id']: node['label'] for node in graph['nodes']}
    return sorted(f'{label[e["from"]]} {e["label"] or ""}{"^" if e["back"] else ">"} {label[e["to"]]}' for e in graph['edges'])


class Flow(unittest.TestCase):
    def test_arrows(self):
        for code, scope, wanted in [
            (
                'while a:\n if b: break\n if c: continue\n d\nelse:\n e\nf',
                None,
                'Inicio > a; a Sí> b; b Sí> break; b No> c; c Sí> continue; c No> d; continue ^ a; d ^ a; a No> e; '
                'e > f; break > f; f > Fin',
            ),
            (
                'def f():\n for i in r:\n  try:\n   if i: return i\n  finally:\n   z\n y',
                'f',
                'f() > for i in r; for i in r repetir> try; try > i; i Sí> return i; i No> finally; return i > finally; '
                'finally > z; finally > z; z ^ for i in r; z > Fin; for i in r fin> y; y > Fin',
            ),
            (
                'match v:\n case 1 if g: a\n case _: b',
                None,
                'Inicio > match v; match v > case 1 if g; case 1 if g Sí> a; case 1 if g No> case _; case _ > b; a > Fin; b > Fin',
            ),
            (
                'try:\n raise KeyError\nexcept OSError: a\nexcept LookupError: b',
                None,
                'Inicio > try; try > raise KeyError; try error> except OSError; try error> except LookupError; '
                'raise KeyError > except LookupError; except OSError > a; except LookupError > b; a > Fin; b > Fin',
            ),
            ('while True:\n a\nb', None, 'Inicio > True; True Sí> a; a ^ True'),
            ('class A:\n def m(s): a\nclass B:\n def m(s): b', 'B.m', 'm(s) > b; b > Fin'),
        ]:
            with self.subTest(code):
                self.assertEqual(arrows(code, scope), sorted(wanted.split('; ')))

    def test_faults_and_limits(self):
        self.assertEqual(flow.build('a\nbreak'), {'error': '«break» solo puede ir dentro de un bucle.', 'line': 2})
        self.assertIsNone(flow.build('a', 'gone')['scope'])
        long = flow.build('a = 1\n' * 5000)
        self.assertTrue(long['truncated'] and len(long['nodes']) < 400)
