"""The package's entrance: `run` takes a request as JSON text and gives its answer as JSON text."""

import importlib
import json
import math
import re
import sys
import traceback
from functools import partial

import sympy
from sympy.polys.polyerrors import PolynomialError

import tv_angles
import tv_core
import tv_patience
from tv_core import UserError
from tv_foreign_text import fit_to_show
from tv_given_values import letters_brought, put_values_in
from tv_letters_apart import with_letters_apart
from tv_names import OPERATORS
from tv_operations import operation_of
from tv_print import with_all_digits, with_greek_signs
from tv_requests import check_arguments

VERSION = '1.0'
sys.set_int_max_str_digits(12000)  # factorial(3000) has 9131 digits; Python stops at 4300

# What they give equals what was typed.
REWRITING = ('evaluate', 'simplify', 'expand', 'factor', 'apart', 'define')


def run(text):
    """Answers one request. What cannot be answered comes back as {ok: false, error}; `fault` says where the program failed."""
    request = json.loads(text)
    try:
        tv_core.begin_request(request, answer, find)
        reply = answer(request)
        unit = unit_to_name(request, reply)
        if unit:
            reply['angle'] = unit
        if reply['ok'] and (brought := letters_brought(request, reply)):
            reply['letters'] = ', '.join(sorted(brought))
        if tv_core.current.warnings:
            reply['warnings'] = list(dict.fromkeys([*tv_core.current.warnings, *reply.get('warnings', ())]))
        for place, key in [*((step, key) for step in reply.get('steps', ()) for key in ('title', 'why')), (reply, 'warnings')]:
            if said := place.get(key):
                signs = partial(with_greek_signs, letters=tv_core.current.names)
                place[key] = signs(said) if isinstance(said, str) else [*map(signs, said)]
        reply = fit_to_show(reply, text)
        shown = str(reply.get('text', ''))
        if (precise := with_all_digits(shown)) != shown:
            reply['precise'] = precise
    except UserError as problem:
        reply = {'ok': False, 'error': str(problem)}
    except (NotImplementedError, PolynomialError, RecursionError):  # how SymPy says that it has no method
        reply = {'ok': False, 'error': 'No conozco un método para calcular esto.'}
    except Exception as problem:
        fault = ''.join(traceback.format_exception(problem)).strip()[-2000:]
        reply = {'ok': False, 'error': 'El programa ha fallado en este cálculo. Prueba a escribirlo de otra forma.', 'fault': fault}
    if tv_patience.ran_late():
        _say_that_time_ran_out(reply)
    return json.dumps(_finite(reply), ensure_ascii=False, allow_nan=False)


def _say_that_time_ran_out(reply):
    """Where there is no exact answer: with a quieter device there might be one."""
    said = 'El dispositivo está muy ocupado y parte del cálculo se quedó sin tiempo: repetido, quizá salga mejor.'
    if not reply['ok']:
        reply['error'] += f' {said}'
    elif reply.get('inexact'):
        reply['warnings'].append(said)


def answer(request):
    """The answer record of a request whose definitions already hold."""
    operation = request.get('op')
    if operation == 'dsolve' and not request.get('ics') and tv_core.only_defined_functions(str(request.get('expr', ''))):
        # f'(2) and f'(x) = 0 look like differential equations, but f is the user's own function
        operation = 'solve' if '=' in request['expr'] else 'evaluate'
    if operation == 'ping':
        return {'ok': True, 'sympy': sympy.__version__, 'version': VERSION}
    asked = operation_of({**request, 'op': operation})
    if asked is None:
        raise UserError(f'Operación desconocida: {operation}')
    put_values_in(request, asked)
    if request.get('asksVariable'):
        return tv_core.result(tv_core.variable_of(request, *map(tv_core.parse, tv_core.split_top(request['expr']))))
    check_arguments(request)
    return with_letters_apart(request, find(asked.module, f'op_{operation}'))


def unit_to_name(request, reply):
    """The angle unit without which a symbolic answer could be misread; None where nobody needs to hear of it."""
    text, asked = str(reply.get('text') or ''), request.get('angle')
    if asked not in ('deg', 'grad') or not text:
        return None
    if tv_core.current.unit is None:
        return 'rad' if tv_angles.has_angles(text) else None
    typed = str(request.get('expr') or '')
    if request.get('op') in REWRITING and not set(OPERATORS) & set(re.findall(r'[A-Za-z]\w*', typed)):
        unit, tv_core.current.unit = tv_core.current.unit, None
        try:
            before, after = tv_core.parse(typed), tv_core.parse(text)
            if not getattr(before, 'free_symbols', None) or tv_core.same_value(before, after):
                return None  # a number, as on every calculator, or an equality that holds in any unit
        except (UserError, TypeError, AttributeError):
            pass
        finally:
            tv_core.current.unit = unit
    return asked


def find(module, function):
    """The function that answers an operation; a module is imported when it is first asked."""
    return getattr(importlib.import_module(module), function)


def _finite(value):
    """JSON has no NaN and no infinity: they travel as null."""
    if isinstance(value, float):
        return value if math.isfinite(value) else None
    if isinstance(value, dict):
        return {key: _finite(item) for key, item in value.items()}
    if isinstance(value, (list, tuple)):
        return [_finite(item) for item in value]
    return value
