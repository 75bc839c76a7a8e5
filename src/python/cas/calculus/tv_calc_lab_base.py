"""What the calculus tools share: reading their fields, one-sided limits, and text for the plots."""

import re

import sympy as sp

from tv_core import UserError, parse, sym, to_latex as L, to_text, value_at, variable_of

__all__ = [
    'L', 'ptext', 'num', 'expr_of', 'value_of', 'var_of', 'only_var', 'safe_limit', 'is_inf', 'section', 'curve', 'mark',
]

_PLOT_NAMES = {'log': 'ln', 'Abs': 'abs', 'ceiling': 'ceil', 'E': 'e', 'I': 'i', 'oo': 'Infinity'}


def ptext(expression):
    """An expression in the syntax that the plots read: natural logarithm as ln."""
    return re.sub(r'\b(' + '|'.join(_PLOT_NAMES) + r')\b', lambda word: _PLOT_NAMES[word.group()], to_text(expression))


def num(value):
    """The value as a float."""
    return float(value)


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


def var_of(request, expression):
    return variable_of(request, expression)


def only_var(expression, variable, subject='La función'):
    """Refuses an expression that depends on anything but the variable."""
    others = expression.free_symbols - {variable}
    if others:
        names = ', '.join(sorted(str(symbol) for symbol in others))
        raise UserError(f'{subject} solo puede depender de {variable}: sobra {names}.')


def safe_limit(expression, variable, point, side):
    """The limit from the left ('-') or the right ('+'), or None when there is none or it cannot be found."""
    near = sp.Float(point) + (-1e-7 if side == '-' else 1e-7) if point.is_finite else sp.Float(1e7) * sp.sign(point)
    if isinstance(value_at(expression, {variable: float(near)}), complex):
        return None
    try:
        value = sp.limit(_real_roots(expression, variable, float(near)), variable, point, side)
    except Exception:
        return None
    return None if isinstance(value, sp.AccumBounds) or value.has(sp.Limit, sp.S.NaN) else value


def is_inf(value):
    return value is not None and bool(value.is_infinite or value.has(sp.oo, -sp.oo, sp.zoo))


def _real_roots(expression, variable, near):
    """∛u is −∛(−u) where u is negative, as on a calculator."""

    def is_negative_root(part):
        if not (part.is_Pow and part.exp.is_Rational and part.exp.q > 1 and part.exp.q % 2):
            return False
        base = value_at(part.base, {variable: near})
        return base is not None and not isinstance(base, complex) and base < 0

    return expression.replace(
        is_negative_root, lambda part: sp.S.NegativeOne**part.exp.p * sp.Pow(-part.base, part.exp)
    )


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
