"""Runs before the picture of the memory is taken, so that no student waits for a module that is imported late."""

import gc
import importlib
import json

import tavelo_cas

REQUESTS = [
    {'op': 'ping'},
    {'op': 'evaluate', 'expr': 'sqrt(8) + sin(pi/3)'},
    {'op': 'simplify', 'expr': 'sin(x)^2 + cos(x)^2 + (x^2 - 1)/(x - 1)'},
    {'op': 'factor', 'expr': 'x^4 - 5*x^2 + 4'},
    {'op': 'apart', 'expr': '(x + 1)/(x^3 - x^2)', 'var': 'x'},
    {'op': 'diff', 'expr': 'x^2*sin(3*x)', 'var': 'x'},
    {'op': 'integrate', 'expr': 'x^2*cos(x)', 'var': 'x'},
    {'op': 'integrate', 'expr': '1/(x^2 + 2*x + 5)', 'var': 'x'},
    {'op': 'integrate', 'expr': 'exp(-x^2)', 'var': 'x', 'lower': '-oo', 'upper': 'oo'},
    {'op': 'solve', 'expr': 'x^3 - 6*x^2 + 11*x = 6', 'var': 'x'},
    {'op': 'solve', 'expr': 'sin(2*x) = cos(x)', 'var': 'x'},
    {'op': 'solve', 'expr': 'x + y = 3, x - y = 1', 'var': 'x, y'},
    {'op': 'solve', 'expr': 'x^2 - 3*x > 4', 'var': 'x'},
    {'op': 'limit', 'expr': '(1 + 1/x)^x', 'var': 'x', 'point': 'oo'},
    {'op': 'series', 'expr': 'exp(sin(x))', 'var': 'x', 'point': '0', 'order': 5},
    {'op': 'dsolve', 'expr': "y'' + 2*y' + y = exp(x)*cos(x)"},
    {'op': 'transform', 'kind': 'laplace', 'expr': 't^2*exp(-t)', 'var': 't'},
    {'op': 'transform', 'kind': 'ilaplace', 'expr': '1/(s^2 + 2*s + 5)', 'var': 's'},
    {'op': 'matrix', 'sub': 'eigenvects', 'expr': '[[2, 1], [1, 2]]'},
    {'op': 'matrix', 'sub': 'inv', 'expr': '[[5, 4, 2], [0, 1, -1], [-1, -1, 3]]'},
    {'op': 'integrate', 'expr': '1/(1 + x^2)', 'var': 'x', 'lower': '0', 'upper': 'oo'},
    {'op': 'product', 'expr': 'k', 'var': 'k', 'lower': '1', 'upper': 'n'},
    {'op': 'summation', 'expr': '1/k^2', 'var': 'k', 'lower': '1', 'upper': 'oo'},
]

for module in tavelo_cas.sources:
    try:
        importlib.import_module(module.removesuffix('.py'))
    except Exception as problem:
        print(f'NOTE: {module} cannot be imported: {type(problem).__name__}: {problem}')
for request in REQUESTS:
    try:
        tavelo_cas.run(json.dumps(request))
    except Exception as problem:
        print(f'NOTE: {request} breaks: {type(problem).__name__}: {problem}')

from sympy.core.cache import clear_cache

clear_cache()
gc.collect()
