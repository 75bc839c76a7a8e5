"""The package's entrance: `run` takes a request as JSON text and gives its answer as JSON text."""

import importlib
import json
import math
import re
import sys
import traceback

import sympy
from sympy.polys.polyerrors import PolynomialError

import tv_angles
import tv_core
import tv_patience
from tv_core import UserError
from tv_foreign_text import fit_to_show
from tv_letters_apart import with_letters_apart
from tv_names import OPERATORS
from tv_requests import check_arguments
from tv_solutions import values_told
from tv_syntax import names_in

VERSION = '1.0'
sys.set_int_max_str_digits(12000)  # factorial(3000) has 9131 digits; Python stops at 4300

# operation → module and function; a module is imported when first asked.
OPERATIONS = {
    'evaluate': 'tv_algebra',
    'simplify': 'tv_algebra',
    'expand': 'tv_algebra',
    'factor': 'tv_algebra',
    'apart': 'tv_algebra',
    'gcd': 'tv_algebra',
    'lcm': 'tv_algebra',
    'isprime': 'tv_algebra',
    'factorint': 'tv_algebra',
    'nsimplify': 'tv_algebra',
    'define': 'tv_algebra',
    'identity': 'tv_identities',
    'diff': 'tv_diff_steps',
    'integrate': 'tv_integrate_steps',
    'solve': 'tv_solve',
    'dsolve': 'tv_ode',
    'matrix': 'tv_matrix',
    'series': 'tv_series',
    'limit': 'tv_limits',
    'limits': 'tv_limit_tools',
    'transform': 'tv_transforms',
    'laplace_steps': 'tv_laplace_steps',
    'comb': 'tv_comb',
    'prog': 'tv_prog',
    'radicals': 'tv_radicals',
    'complex_an': 'tv_complex_an',
    'discrete': 'tv_recur',
    'summation': 'tv_sums',
    'product': 'tv_sums',
    'calc_lab': 'tv_calc_lab',
    'vector': 'tv_vector',
    'fourier_coeffs': 'tv_fourier_coeffs',
    'taylor_info': 'tv_taylor_info',
    'power_series': 'tv_power_interval',
    'edo': 'tv_edo_lab',
    'multivar': 'tv_multi',
}

# They are about a function, of x where no variable is named.
OF_A_FUNCTION = ('diff', 'integrate', 'series', 'limit', 'limits', 'apart')

# They are about the x and y of a polynomial; factorizar(x) and mcd(x, 12), where x is a number, are about that.
OF_POLYNOMIALS = ('simplify', 'expand', 'factor', 'radicals', 'gcd', 'lcm', 'comb/binom')

# They are written in letters of their own, which have no value there, whatever was stored: t in laplace(t²).
OWN_LETTERS = {
    **dict.fromkeys(OF_POLYNOMIALS, 'xy'),
    'dsolve': 't',
    'laplace_steps': 'txy',
    'transform/laplace': 'tx',
    'transform/ilaplace': 's',
    'transform/fourier': 'tx',
    'transform/z': 'n',
    'complex_an': 'z',
    'calc_lab/sequence': 'n',
    'discrete': 'nx',
    'prog': 'n',
}

# There x and y are letters even where they hold a formula: in (2xy + 3) dx + (x² − 2y) dy = 0.
OF_X_AND_Y = ('dsolve', 'complex_an')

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
        if tv_core.current.warnings:
            reply['warnings'] = list(dict.fromkeys([*tv_core.current.warnings, *reply.get('warnings', ())]))
        reply = fit_to_show(reply, text)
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
    module = OPERATIONS.get(operation)
    if module is None:
        raise UserError(f'Operación desconocida: {operation}')
    names = [operation, f'{operation}/{request.get("sub") or request.get("kind")}']
    own, stored = {*''.join(OWN_LETTERS.get(name, '') for name in names)}, tv_core.stored_letters()
    pieces = [piece.lstrip('-') for piece in tv_core.split_top(str(request.get('expr', '')))]
    are_plain = all(piece.isidentifier() or piece.isdecimal() for piece in pieces)
    is_of_numbers = are_plain and any(piece in stored or piece.isdecimal() for piece in pieces)
    if not set(names) & set(OF_POLYNOMIALS) or not is_of_numbers:
        tv_core.free(own & {*stored} | {*('xy' if operation in OF_X_AND_Y else '')})
    check_arguments(request)
    if set(names) & set(OF_A_FUNCTION):
        request = tv_core.with_variable(request)
    reply = with_letters_apart(request, find(module, f'op_{operation}'))
    # Letters of a polynomial are seldom thought of as numbers, nor the x, y and z of an equation or a function.
    held = {*tv_core.stored_letters()} - {'ans'}
    if not set(names) & set(OF_POLYNOMIALS):
        held &= {*'xyz'} if operation in ('solve', *OF_A_FUNCTION) else set()
    if held:
        tv_core.current.warnings += filter(None, [values_told(held & names_in(str(request['expr'])))])
    return reply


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
