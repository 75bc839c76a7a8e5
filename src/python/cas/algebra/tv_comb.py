"""Counting formulas, equations with them, and Newton's binomial."""

import re

from sympy import (
    Add,
    Expr,
    Mul,
    Poly,
    S,
    binomial,
    cancel,
    combsimp,
    expand,
    factor,
    factorial,
    ff,
    fraction,
    roots,
    subfactorial,
    together,
)

from tv_board import Board, equal
from tv_core import UserError, parse, result, split_top, step, sym, to_text, typed_latex, variable_of
from tv_core import to_latex as L

LARGEST = 3000  # beyond this a factorial no longer fits in an answer
TRIED = 200  # values tried where an equation has no method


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


# Equations


def solve_counting(request):
    text = request.get('expr') or ''
    n = variable_of({'var': request.get('var') or 'n'})
    calls = []

    def called(name, value):
        def build(*arguments):
            found = value(*arguments)
            calls.append((name, arguments, found))
            return found

        return build

    names = {str(n): n, **{name: called(name, value) for name, value in FORMULAS.items()}}
    equation = parse(text, names)
    if not equation.is_Relational or equation.rel_op != '==':
        raise UserError('Escribe una ecuación, como C(n,2) = 45.')
    left, right = equation.lhs, equation.rhs
    if not (left - right).has(n):
        raise UserError(f'La ecuación no contiene {n}.')
    if (left - right).free_symbols - {n}:
        raise UserError(f'La ecuación solo puede tener una incógnita: {n}.')
    board = Board('')
    same = _equal_combinations(calls, n, left, right)
    for name, arguments, value in calls:
        if value.has(n) and not value.has(factorial, binomial):
            shown = equal(_call(name, arguments), L(value))
            if all(done['latex'] != shown for done in board.steps):
                power = name == 'VR'
                board.aside(
                    f'Escribir {name} como potencia' if power else f'Escribir {name} sin factoriales',
                    shown,
                    why='Al dividir los factoriales casi todo se cancela.' if not board.steps and not power else '',
                )
    difference = together(combsimp(left - right) if (left - right).has(factorial) else left - right)
    if same:
        board.steps = []
        board.aside(
            'Números combinatorios iguales',
            *same[:2],
            why='Elegir a es lo mismo que descartar los otros n − a: son iguales si a = b o a + b = n.',
        )
        found = [same[2]]
    elif difference.is_rational_function(n):
        found = _polynomial(difference, n, board)
    else:
        found = _trial(left, right, n, board)
    good = [value for value in found if _holds(calls, n, value)]
    for value in sorted(set(found) - set(good)):
        board.aside(
            f'Descartar {n} = {value}', rf'{L(n)} \ne {value}', why='Haría falta elegir más elementos de los que hay.'
        )
    latex = r'\quad\text{o}\quad '.join(f'{L(n)} = {value}' for value in good) or r'\text{Sin solución natural}'
    board.steps.append(step('Solución', latex))
    return result(
        S.Zero,
        text='{' + ', '.join(map(str, good)) + '}',
        latex=latex,
        numeric=str(good[0]) if len(good) == 1 else False,
        inputLatex=typed_latex(text, names),
        steps=board.steps,
    )


def _choose(n, r):
    return ff(n, r) / factorial(r) if r.is_Integer and r <= 30 and not n.is_Integer else binomial(n, r)


def _arrange(n, r):
    return ff(n, r) if r.is_Integer and r <= 30 and not n.is_Integer else factorial(n) / factorial(n - r)


FORMULAS = {
    'C': _choose,
    'V': _arrange,
    'P': lambda n, r=None: factorial(n) if r is None else _arrange(n, r),
    'VR': lambda n, r: n**r,
    'CR': lambda n, r: _choose(n + r - 1, r),
    'PC': lambda n: factorial(n - 1),
    'D': lambda n: subfactorial(n),
}


def _call(name, arguments):
    return f'{name}({", ".join(L(argument) for argument in arguments)})'


def _equal_combinations(calls, n, left, right):
    """For C(n, a) = C(n, b): both sides of n = a + b, and that n."""
    if len(calls) != 2 or any(name != 'C' for name, _, _ in calls):
        return None
    (_, (m, a), first), (_, (o, b), second) = calls
    if m != n or o != n or a == b or not (a.is_Integer and b.is_Integer) or {first, second} != {left, right}:
        return None
    return L(n), f'{a} + {b}', int(a + b)


def _natural(difference, n):
    above = Poly(fraction(cancel(difference))[0], n)
    return sorted(int(root) for root in roots(above, filter='Z') if root >= 0) if above.degree() > 0 else []


def _polynomial(difference, n, board):
    above = expand(fraction(cancel(difference))[0])
    if above == 0:
        raise UserError('La igualdad se cumple siempre.')
    polynomial = Poly(above, n).clear_denoms()[1].primitive()[1]
    if polynomial.LC() < 0:
        polynomial = -polynomial
    board.aside('Pasar todo a un lado', L(polynomial.as_expr()), '0')
    found = _natural(difference, n)
    factored = factor(polynomial.as_expr())
    if factored.is_Mul or factored.is_Pow:
        board.aside(
            'Factorizar', L(factored), '0', why=f'{n} debe ser un número natural: solo interesan las raíces enteras.'
        )
    elif not found and polynomial.degree() == 2:
        board.aside(
            'Discriminante',
            r'\Delta',
            L(polynomial.discriminant()),
            why='No es un cuadrado perfecto: las raíces no son enteras.',
        )
    return found


def _trial(left, right, n, board):
    """Factorials and powers of the unknown: the natural numbers, one after another."""
    if isinstance(left, factorial) and left.args[0] == n and right.is_Integer:
        equal_to = next((value for value in range(1, 200) if factorial(value) == right), None)
        if equal_to is not None:
            board.aside(
                'Escribir como factorial',
                L(right),
                f'{equal_to}!',
                why='Se divide entre 2, entre 3, entre 4… hasta llegar a 1.',
            )
            return [equal_to] if equal_to > 1 else [0, 1]
    found, shown = [], []
    for value in range(TRIED):
        try:
            a, b = left.subs(n, value), right.subs(n, value)
        except (ValueError, ZeroDivisionError):
            continue
        if a.is_number and b.is_number and a.is_finite and b.is_finite:
            if a == b:
                found.append(value)
            shown.append((value, a, b))
            if not b.has(n) and a > 10 * abs(b) + 10**6 and value > 20:
                break
    if len(found) > 20:
        raise UserError('La igualdad se cumple siempre.')
    around = [row for row in shown if not found or abs(row[0] - found[0]) <= 2][:5]
    rows = r'\\ '.join(f'{value} & {L(a)} & {L(b)}' for value, a, b in around)
    board.steps.append(
        step(
            'Probar valores',
            rf'\begin{{array}}{{c|cc}}{L(n)} & \text{{izquierda}} & \text{{derecha}}\\ \hline {rows}\end{{array}}',
            'Los dos lados crecen muy deprisa: basta con probar los primeros números naturales.',
        )
    )
    return found


def _holds(calls, n, value):
    for name, arguments, _ in calls:
        amounts = [argument.subs(n, value) for argument in arguments]
        if any(not amount.is_Integer or amount < 0 for amount in amounts):
            return False
        if name in ('C', 'V', 'P') and len(amounts) == 2 and amounts[1] > amounts[0]:
            return False
    return True


# Newton's binomial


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
    k = _position(request.get('k'), 'k')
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


def _position(text, name):
    if not re.fullmatch(r'\s*-?\d+\s*', str(text if text is not None else '')):
        raise UserError(f'{name} debe ser un número entero.')
    return int(text)


def _constant(a, b, n, request, shown):
    return _coefficient(a, b, n, {**request, 'k': 0}, shown, 'Término independiente')


def _coefficient(a, b, n, request, shown, title=None):
    wanted = _position(request.get('k'), 'm')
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
