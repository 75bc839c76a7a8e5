"""The tools of the differential-equations app: one operation, `edo`, with a tool for each `sub`.

Each answers {data, steps, warnings}. Fields whose names end in `Js` are texts to draw from; whatever letters the user
chose, they speak of x, y (y0, y1… for y, y′…), C1, C2… and p.
"""

import sympy as sp

from tv_core import UserError, sym, to_text

SUBS = {
    'solve': ('tv_ode_classified', 'classify_and_solve'),
    'laplace': ('tv_responses', 'laplace'),
    'transfer': ('tv_responses', 'transfer'),
    'series': ('tv_ode_series', 'series'),
}


def op_edo(request):
    import tavelo_cas

    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Herramienta de ecuaciones diferenciales desconocida: {sub}')
    if not str(request.get('expr') or '').strip():
        raise UserError('Escribe H(s).' if sub == 'transfer' else 'Escribe una ecuación diferencial.')
    data, steps, warnings = tavelo_cas.find(*SUBS[sub])(request)
    data = {name: value for name, value in data.items() if value is not None}
    return {'ok': True, 'text': '', 'latex': '', 'data': data, 'steps': steps, 'warnings': warnings}


def drawn(expression, names):
    """The text of an expression with its symbols renamed; None when it has other letters or an open integral."""
    if expression is None or expression.free_symbols - set(names) or expression.has(sp.Integral):
        return None
    return to_text(expression.xreplace({symbol: sym(name) for symbol, name in names.items()}))


def letters_warning(expression, *variables):
    """Letters are never given a value in silence."""
    letters = sorted({str(letter) for letter in expression.free_symbols - set(variables)})
    return [f'No se dibuja lo que depende de {", ".join(letters)}: escribe un número en su lugar.'] if letters else []
