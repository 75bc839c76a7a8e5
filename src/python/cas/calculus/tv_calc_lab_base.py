"""What the calculus tools share: reading their fields, and text for the plots."""

import re

import sympy as sp

from tv_core import UserError, parse, sym, to_text
from tv_measure import size_of

_PLOT_NAMES = {'log': 'ln', 'Abs': 'abs', 'ceiling': 'ceil', 'oo': 'Infinity'}


def ptext(expression):
    """An expression in the syntax that the plots read: natural logarithm as ln."""
    return re.sub(r'\b(' + '|'.join(_PLOT_NAMES) + r')\b', lambda word: _PLOT_NAMES[word.group()], to_text(expression))


def num(value):
    """The value as a float. Odd roots of negative numbers are real."""
    return float(size_of(sp.sympify(value)))


def section(title, steps, table=None):
    """A titled group of steps; steps that are None are left out."""
    return {'title': title, 'steps': [told for told in steps if told], **({'table': table} if table else {})}


def curve(expression, variable, label, role='f', domain=None):
    """A curve of an answer's plot. The plots call every variable x."""
    drawn = {'expr': ptext(expression.subs(variable, sym('x'))), 'label': label, 'role': role}
    return {**drawn, 'domain': [num(end) for end in domain]} if domain else drawn


def mark(x, y, kind='pt', label=''):
    """A point of an answer's plot."""
    return {'x': num(x), 'y': num(y), 'kind': kind, 'label': label}


def expr_of(request, key='expr', description='la función'):
    """The expression in a field. Failures name what was asked for."""
    return _read(request.get(key), description)


def value_of(request, key, description):
    """The constant in a field: 2, pi/4, sqrt(3)."""
    value = _read(request.get(key), description)
    if value.free_symbols:
        raise UserError(f'{_capital(description)} debe ser un número.')
    return value


def only_var(expression, variable, subject='La función'):
    """Refuses an expression that depends on anything but the variable."""
    others = expression.free_symbols - {variable}
    if others:
        names = ', '.join(sorted(str(symbol) for symbol in others))
        raise UserError(f'{subject} solo puede depender de {variable}: sobra {names}.')


def _read(text, description):
    if text is None or not str(text).strip():
        raise UserError(f'Escribe {description}.')
    try:
        expression = parse(text)
    except UserError as problem:
        raise UserError(f'No entiendo {description}: {problem}') from None
    if not isinstance(expression, sp.Expr):
        raise UserError(f'{_capital(description)} debe ser una expresión.')
    return expression


def _capital(text):
    return text[0].upper() + text[1:]
