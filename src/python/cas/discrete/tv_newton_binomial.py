"""Newton's binomial: the expansion, and its single terms."""

from sympy import Add, Expr, S, binomial, cancel, expand

from tv_board import equal
from tv_core import UserError, parse, result, step, sym, to_text, typed_latex, whole_number
from tv_core import to_latex as L


def newton(request):
    text = request.get('expr') or ''
    power = parse(text, evaluate=False)
    base, n = power.as_base_exp() if isinstance(power, Expr) else (power, None)
    if not power.is_Pow or not base.is_Add or len(base.args) != 2:
        raise UserError('Escribe una potencia de un binomio, como (2x - 1/x)^6.')
    a, b = (term.doit() for term in base.args)
    if not (n.is_Integer and 0 < n <= 200):
        raise UserError('El exponente debe ser un número natural hasta 200.')
    n = int(n)
    kind = request.get('kind') or 'desarrollo'
    tool = {'desarrollo': _expansion, 'termino': _term, 'coeficiente': _coefficient, 'independiente': _constant}.get(
        kind
    )
    if tool is None:
        raise UserError('Elige desarrollo, termino, coeficiente o independiente.')
    return tool(a, b, n, request, typed_latex(text))


def _general(a, b, n):
    """T_(k+1) as a formula in k."""
    return rf'\binom{{{n}}}{{k}}{_raised(a, f"{n}-k")}{_raised(b, "k")}'


def _raised(part, power):
    plain = part.is_Symbol or part.is_Integer and part >= 0
    return f'{L(part)}^{{{power}}}' if plain else rf'\left({L(part)}\right)^{{{power}}}'


def _member(a, b, n, k):
    return (
        cancel(binomial(n, k) * a ** (n - k) * b**k)
        if (a * b).is_rational_function()
        else expand(binomial(n, k) * a ** (n - k) * b**k)
    )


def _expansion(a, b, n, request, shown):
    members = [_member(a, b, n, k) for k in range(n + 1)]
    value = Add(*members)
    latex = text = ''
    for member in members:
        minus = member.could_extract_minus_sign()
        size = -member if minus else member
        latex += (' - ' if latex else '-') + L(size) if minus else (' + ' if latex else '') + L(size)
        text += (' - ' if text else '-') + to_text(size) if minus else (' + ' if text else '') + to_text(size)
    steps = [
        step(
            'Binomio de Newton',
            equal(shown, rf'\sum_{{k=0}}^{{{n}}}{_general(a, b, n)}'),
            'De cada paréntesis se toma a o b; hay C(n, k) maneras de tomar k veces b.',
        )
    ]
    if n <= 12:
        steps.append(
            step(
                'Coeficientes',
                r',\ '.join(L(binomial(n, k)) for k in range(n + 1)),
                f'Es la fila {n} del triángulo de Pascal.',
            )
        )
    steps.append(step('Desarrollo', equal(shown, latex) if n < 5 else equal('', latex)))
    return result(value, latex=latex, text=text, inputLatex=shown, steps=steps)


def _term(a, b, n, request, shown):
    k = whole_number(request.get('k', ''), 'k')
    if not 1 <= k <= n + 1:
        raise UserError(f'El desarrollo tiene {n + 1} términos: k debe estar entre 1 y {n + 1}.')
    value = _member(a, b, n, k - 1)
    return result(
        value,
        inputLatex=rf'T_{{{k}}}\ \text{{de}}\ {shown}',
        steps=[
            step('Término general', equal('T_{k+1}', _general(a, b, n))),
            step(
                f'Sustituir k = {k - 1}',
                equal(f'T_{{{k}}}', rf'\binom{{{n}}}{{{k - 1}}}{_raised(a, n - k + 1)}{_raised(b, k - 1)}'),
                f'El término {k} es el de k = {k - 1}, porque se empieza en k = 0.',
            ),
            step('Calcular', equal(f'T_{{{k}}}', L(value))),
        ],
    )


def _constant(a, b, n, request, shown):
    return _coefficient(a, b, n, {**request, 'k': 0}, shown, 'Término independiente')


def _coefficient(a, b, n, request, shown, title=None):
    wanted = whole_number(request.get('k', ''), 'm')
    letters = a.free_symbols | b.free_symbols
    if not letters:
        raise UserError('El binomio no tiene variable.')
    x = sym('x') if sym('x') in letters else min(letters, key=str)
    (c, p), (d, q) = _monomial(a, x), _monomial(b, x)
    k = sym('k')
    exponent = expand(p * (n - k) + q * k)
    steps = [
        step('Término general', equal('T_{k+1}', _general(a, b, n))),
        step(
            f'Exponente de {x}',
            equal(L(exponent), str(wanted)),
            f'Se reúnen las potencias de {x} y se pide que el exponente sea {wanted}.',
        ),
    ]
    inputs = (
        rf'\text{{coeficiente de }}{L(x**wanted)}\text{{ en }}{shown}'
        if wanted
        else rf'\text{{término independiente de }}{shown}'
    )
    place = (n * p - wanted) / (p - q) if p != q else None
    if place is None or not place.is_Integer or not 0 <= place <= n:
        steps.append(step('No hay ese término', '0', f'Ningún k entero entre 0 y {n} cumple la ecuación.'))
        return result(S.Zero, inputLatex=inputs, steps=steps)
    value = binomial(n, place) * c ** (n - place) * d**place
    steps.append(step('Despejar k', equal('k', L(place))))
    steps.append(
        step(
            title or 'Coeficiente',
            equal(rf'\binom{{{n}}}{{{place}}}{_raised(c, n - place)}{_raised(d, place)}', L(value)),
        )
    )
    return result(value, inputLatex=inputs, steps=steps)


def _monomial(part, x):
    """(c, p) of c·x^p."""
    number, moving = part.as_independent(x, as_Add=False)
    power = S.Zero if moving == 1 else moving.as_base_exp()[1]
    if moving != x**power or power.has(x):
        raise UserError(f'Cada parte del binomio debe ser un número por una potencia de {x}.')
    return number, power
