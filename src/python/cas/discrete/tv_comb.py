"""The operation `comb`: its tools, and the counting formulas."""

from sympy import Expr, Mul, S, binomial, expand, factor, factorial, ff, subfactorial

from tv_board import equal
from tv_core import UserError, parse, result, split_top, step, to_text
from tv_core import to_latex as L
from tv_counting_equations import solve_counting
from tv_newton_binomial import newton

LARGEST = 3000  # beyond this a factorial no longer fits in an answer


def op_comb(request):
    """`count`: a counting formula. `solve`: an equation with them. `binom`: (a + b)^n."""
    tool = {'count': count, 'solve': solve_counting, 'binom': newton}.get(request.get('sub') or 'count')
    if tool is None:
        raise UserError(f'Herramienta de combinatoria desconocida: {request.get("sub")}')
    return tool(request)


# type → name, sign, formula and the reason for it
KINDS = {
    'P': ('Permutaciones', 'P_n', 'n!', 'Se ordenan todos: n opciones para el primero, n − 1 para el segundo…'),
    'V': ('Variaciones', 'V_{n,r}', r'\frac{n!}{(n-r)!}', 'Se eligen r y el orden importa.'),
    'VR': ('Variaciones con repetición', 'VR_{n,r}', 'n^r', 'Cada una de las r posiciones tiene siempre n opciones.'),
    'C': (
        'Combinaciones',
        r'\binom{n}{r}',
        r'\frac{n!}{r!\,(n-r)!}',
        'El orden no importa: cada grupo se contaba r! veces.',
    ),
    'CR': (
        'Combinaciones con repetición',
        'CR_{n,r}',
        r'\binom{n+r-1}{r}',
        'Equivale a colocar r objetos y n − 1 separadores en fila.',
    ),
    'PR': (
        'Permutaciones con repetición',
        'PR',
        r'\frac{n!}{a!\,b!\cdots}',
        'Intercambiar elementos iguales no da nada nuevo.',
    ),
    'PC': (
        'Permutaciones circulares',
        'PC_n',
        '(n-1)!',
        'En un círculo solo cuenta la posición relativa: se fija uno.',
    ),
    'D': (
        'Desarreglos',
        'D_n',
        r'n!\sum_{k=0}^{n}\frac{(-1)^k}{k!}',
        'Ninguno queda en su lugar: se suman y se restan los casos con k fijos.',
    ),
}


def count(request):
    kind = (request.get('expr') or '').strip().upper()
    if kind not in KINDS:
        raise UserError('El tipo debe ser P, V, VR, C, CR, PR, PC o D.')
    n = _amount(request.get('n'), 'n')
    name, sign, formula, why = KINDS[kind]
    steps = [step(name, equal(sign, formula), why)]
    if kind == 'PR':
        return _repeated(n, request.get('r'), steps)
    if kind in ('P', 'PC', 'D'):
        value, written = _of_all(kind, n)
        shown = sign.replace('_n', f'_{{{L(n)}}}')
    else:
        r = _amount(request.get('r'), 'r')
        if kind in ('V', 'C') and (n - r).is_negative:
            steps.append(
                step('Imposible', equal(_named(sign, n, r), '0'), 'No se pueden elegir más elementos de los que hay.')
            )
            return result(
                S.Zero,
                steps=steps,
                inputLatex=_named(sign, n, r),
                warnings=[f'No se pueden elegir {to_text(r)} elementos distintos de {to_text(n)}.'],
            )
        value, written = _of_some(kind, n, r)
        shown = _named(sign, n, r)
    if value.has(binomial, factorial, subfactorial) and not value.is_number:
        steps.append(step('Sustituir', equal(shown, written)))
        return result(value, latex=written, inputLatex=shown, steps=steps)
    if written != L(value):
        steps.append(step('Sustituir', equal(shown, written)))
        steps.append(step('Calcular', f'= {L(value)}'))
    else:
        steps.append(step('Sustituir', equal(shown, L(value))))
    return result(value, inputLatex=shown, steps=steps)


def _amount(text, name):
    text = str(text if text is not None else '').strip()
    if not text:
        raise UserError(f'Falta el valor de {name}.')
    value = parse(text)
    if not isinstance(value, Expr) or value.is_number and not (value.is_Integer and value >= 0):
        raise UserError(f'{name} debe ser un número natural.')
    if value.is_Integer and value > 10**6:
        raise UserError(f'{name} es demasiado grande.')
    return value


def _named(sign, n, r):
    return (
        sign.replace('n', L(n), 1).replace('r', L(r))
        if sign.startswith(r'\binom') is False
        else rf'\binom{{{L(n)}}}{{{L(r)}}}'
    )


def _small(n):
    if n.is_Integer and n > LARGEST:
        raise UserError('El resultado es demasiado grande para escribirlo entero.')
    return n


def _of_all(kind, n):
    _small(n)
    if kind == 'P':
        return factorial(n), f'{_wrapped(n)}!'
    if kind == 'PC':
        return (factorial(n - 1) if n != 0 else S.One), f'{_wrapped(n - 1)}!'
    value = subfactorial(n)
    if n.is_Integer and n < 9:
        parts = ' '.join(f'{"-" if k % 2 else "+"} {L(factorial(n) / factorial(k))}' for k in range(int(n) + 1))
        return value, parts.removeprefix('+ ')
    return value, L(value)


def _of_some(kind, n, r):
    if kind == 'VR':
        if n.is_Integer and r.is_Integer and r * len(str(n)) > 10000:
            raise UserError('El resultado es demasiado grande para escribirlo entero.')
        return n**r, f'{_wrapped(n)}^{{{L(r)}}}'
    if r.is_Integer:
        _small(r)
    if kind == 'V':
        value = ff(n, r) if r.is_Integer else factorial(n) / factorial(n - r)
        return value, _descending(n, r) or rf'\frac{{{_wrapped(n)}!}}{{{_wrapped(n - r)}!}}'
    top = n if kind == 'C' else n + r - 1
    value = (
        factor(expand(ff(top, r)) / factorial(r)) if r.is_Integer and not top.is_Integer and r < 8 else binomial(top, r)
    )
    few = min(r, top - r) if top.is_Integer and r.is_Integer else r
    above = _descending(top, few)
    written = (
        rf'\frac{{{above}}}{{{_wrapped(few)}!}}'
        if above and few != 0
        else rf'\frac{{{_wrapped(top)}!}}{{{_wrapped(r)}!\,{_wrapped(top - r)}!}}'
    )
    return value, written if kind == 'C' else rf'\binom{{{L(top)}}}{{{L(r)}}} = {written}'


def _descending(n, r):
    """n·(n − 1)·…, r factors, when there are few."""
    if not r.is_Integer or not 0 < r <= 6:
        return ''
    return r'\cdot '.join(L(n - k) if not (n - k).is_Add else rf'\left({L(n - k)}\right)' for k in range(int(r)))


def _wrapped(n):
    return L(n) if n.is_Integer and n >= 0 or n.is_Symbol else rf'({L(n)})'


def _repeated(n, text, steps):
    groups = [_amount(part, 'Cada repetición') for part in split_top(str(text or '').strip().strip('[](){}'))]
    if not groups:
        raise UserError('Escribe cuántas veces se repite cada elemento, como [3,2].')
    if n.is_Integer and all(group.is_Integer for group in groups):
        left = n - sum(groups)
        if left < 0:
            raise UserError(f'Las repeticiones suman {sum(groups)}, más que los {n} elementos.')
        _small(n)
    value = factorial(n) / Mul(*(factorial(group) for group in groups))
    shown = rf'PR_{{{L(n)}}}^{{{",".join(L(group) for group in groups)}}}'
    below = r'\,'.join(f'{_wrapped(group)}!' for group in groups)
    steps.append(step('Sustituir', equal(shown, rf'\frac{{{_wrapped(n)}!}}{{{below}}}')))
    steps.append(step('Calcular', f'= {L(value)}'))
    return result(value, inputLatex=shown, steps=steps)
