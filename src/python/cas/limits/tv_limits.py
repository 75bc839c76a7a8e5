"""Limits, with the technique that solves them."""

from dataclasses import dataclass

import mpmath
from sympy import (
    AccumBounds,
    Abs,
    Add,
    Mul,
    Rational,
    S,
    Symbol,
    cancel,
    cos,
    cot,
    csc,
    exp,
    factor_terms,
    fraction,
    lambdify,
    limit,
    log,
    nan,
    sec,
    sin,
    tan,
    together,
    zoo,
)

from tv_board import Board, equal, plugged, rows
from tv_core import UserError, decimal, parse, result, spoken, step, typed_latex, value_at, variable_of
from tv_core import to_latex as L
from tv_improper import SIDES, oscillates
from tv_limit_rules import next_move
from tv_limit_values import (
    JUMPS,
    Open,
    Way,
    bounded_factors,
    leading_term,
    number_near,
    rational_limit,
    sign_near,
    tends,
)
from tv_patience import within

WAVES = (sin, cos, tan, sec, csc, cot)
BRACKETS = {
    '0/0': r'\frac{0}{0}',
    '∞/∞': r'\frac{\infty}{\infty}',
    '0·∞': r'0\cdot\infty',
    '∞−∞': r'\infty-\infty',
    '1^∞': r'1^{\infty}',
    '0^0': '0^0',
    '∞^0': r'\infty^0',
}
POWERS = ('1^∞', '0^0', '∞^0')
SIDE_NAMES = {'-': 'izquierda', '+': 'derecha'}
MOST_MOVES = 9
PATIENCE = 4  # seconds
MOST_STEPS = 12


@dataclass(frozen=True)
class Typed:
    """LaTeX of the function as it was typed, and whether it is a sum."""

    latex: str
    is_sum: bool


def op_limit(request):
    """The limit of `expr` as `var` tends to `point`, from the side `dir` or from both."""
    f, way, shown = read_limit(request)
    return answer(f, way, shown)


def op_limits(request):
    """The family of tools `limits`: worked limits, asymptotes, discontinuities, and the ε-δ definition."""
    import tv_limits_extra

    tool = {
        'steps': tv_limits_extra.steps,
        'asym': tv_limits_extra.asymptotes,
        'disc': tv_limits_extra.discontinuities,
        'epsdelta': tv_limits_extra.epsilon_delta,
    }.get(request.get('sub') or 'steps')
    if tool is None:
        raise UserError(f'Herramienta de límites desconocida: {request.get("sub")}')
    return tool(request)


def read_limit(request):
    """The expression, the way and the LaTeX of the limit as it was typed."""
    text = request.get('expr') or ''
    names = {str(variable): variable for variable in [variable_of(request)] if request.get('var')}
    f = parse(text, names)
    if not hasattr(f, 'is_Add') or f.is_Relational or getattr(f, 'is_Matrix', False):
        raise UserError('Escribe una función, como (x^2-4)/(x-2).')
    x = variable_of(request, f)
    a = parse(request.get('point') or '0')
    if not a.is_extended_real and not a.free_symbols or a.has(x):
        raise UserError('El punto debe ser un número real, ∞ o −∞.')
    side = SIDES.get((request.get('dir') or '').strip())
    if side is None:
        raise UserError('El lado debe ser «+» (derecha), «-» (izquierda) o «+-» (los dos).')
    way = Way(x, a, side)
    return f, way, Typed(typed_latex(text, names), parse(text, evaluate=False).is_Add)


def answer(f, way, shown):
    """The answer record of a limit."""
    found, warnings = narrowed(f, way)
    if found is None:
        raise UserError(f'La función no está definida cerca de {way.x} = {spoken(way.a)}.')
    asked, way = way.lim(shown.latex, shown.is_sum), found
    value, steps = work_out(f, way, shown)
    if not agrees(f, way, value):
        own = value
        value, steps = by_sympy(f, way)
        if value is None:
            value, steps = own, []
        if value is None:
            raise UserError('No sé calcular este límite.')
        if not agrees(f, way, value):
            warnings.append('Los valores de la función cerca del punto no confirman este resultado. Revísalo.')
    return record(f, way, value, asked, steps, warnings)


def record(f, way, value, shown, steps, warnings):
    if value is nan:
        reply = _swings(f, way, shown) or result(
            nan,
            text='undefined',
            latex=r'\text{no existe}',
            numeric=False,
            inputLatex=shown,
            warnings=['Los límites laterales son distintos.'] if way.side == '+-' else [],
        )
        return {**reply, 'steps': steps, 'warnings': [*warnings, *reply['warnings']]}
    fields = {'numeric': False} if value.is_infinite else {}
    return result(value, inputLatex=shown, steps=steps, warnings=warnings, **fields)


def narrowed(f, way):
    """The way on which f has real values, with a warning when that is only one side. None when there is none."""
    if f.free_symbols - {way.x} or way.a.free_symbols:
        return way, []
    real = [side for side in way.sides if any(number_near(f, way, side, digits) is not None for digits in (6, 3))]
    if len(real) == len(way.sides):
        return way, []
    if not real:
        return None, []
    missing = SIDE_NAMES['-' if real == ['+'] else '+']
    return way.only(real[0]), [
        f'A la {missing} de {spoken(way.a)} la función no está definida: es el límite por la {SIDE_NAMES[real[0]]}.'
    ]


def _swings(f, way, shown):
    """The answer for a function that swings between two values, or None."""
    try:
        value = tends(f, way)
    except Open:
        return None
    return oscillates(value, shown) if isinstance(value, AccumBounds) and value.min.is_finite else None


def work_out(f, way, shown=None):
    """The value (nan when there is none) with its steps; None when no school method leads there."""
    shown = shown or Typed(L(f), f.is_Add)
    board = Board(way.lim(shown.latex, shown.is_sum))
    value = _solve(f, way, board, MOST_MOVES, shown)
    if value is None or len(board.steps) > MOST_STEPS:
        return value, []
    return value, board.steps


def agrees(f, way, value):
    """Whether values of f close to the goal speak for this limit."""
    if value is None:
        return False
    if f.free_symbols - {way.x} or way.a.free_symbols or value is nan:
        return True
    for side in way.sides:
        near, far = (_values_around(f, way, side, digits) for digits in (4, 8))
        if not near or not far:
            continue
        if value.is_infinite:
            if any((number > 0) != (value > 0) for number in far) or min(map(abs, far)) < min(map(abs, near)) * 1.01:
                return False
            continue
        target = value.evalf(20)
        before, after = (max(abs(number - target) for number in numbers) for numbers in (near, far))
        if after > 1e-3 * (1 + abs(target)) and after > 0.8 * before:
            return False
    return True


def _values_around(f, way, side, digits):
    """Values of f about equally close to the goal: several when it swings, for one alone could be anything."""
    first = number_near(f, way, side, digits)
    if first is None or not f.has(*WAVES) or not way.a.is_infinite:
        return [] if first is None else [first]
    point = way.near(side, digits)
    others = [value_at(f, {way.x: float(point) * scale}) for scale in (1.0137, 1.0291, 1.0377, 1.0513)]
    return [first, *(S(other) for other in others if other is not None and not isinstance(other, complex))]


def by_sympy(f, way):
    """Where no school method leads: SymPy's limit, told by a table of values."""
    if _has_poles_for_ever(f, way):
        return nan, [
            step(
                'No existe',
                rf'{way.lim_of(f)}\ \text{{no existe}}',
                'La función tiene asíntotas verticales tan lejos como se quiera: no se acerca a ningún valor.',
            )
        ]
    if _scattered(f, way):
        return nan, [
            step(
                'No existe',
                rf'{way.lim_of(f)}\ \text{{no existe}}',
                'Comprobado con números: por cerca que se mire, la función sube y baja sin acercarse a ningún valor.',
            )
        ]
    values = []
    for side in way.sides:
        try:
            values.append(within(PATIENCE, lambda side=side: limit(f, way.x, way.a, side)))
        except (NotImplementedError, ValueError, TypeError, AttributeError, RecursionError, ArithmeticError):
            return None, []
    if None in values:
        return None, []
    value = values[0]
    if value.has(AccumBounds):
        return None, []  # a range that SymPy gives is often too wide to prove anything
    if any(other != value for other in values) or value.has(zoo):
        return nan, [step('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}')]
    if value.has(limit, nan) or value.func.__name__ == 'Limit':
        return None, []
    steps = []
    table = _table(f, way)
    if table:
        steps.append(
            step(
                'Tabla de valores',
                table,
                'Aquí no basta con factorizar, racionalizar ni derivar: se observa hacia dónde van los valores.',
            )
        )
    steps.append(
        step(
            'Límite', equal(way.lim_of(f), L(value)), 'Lo confirma el orden de crecimiento de cada parte de la función.'
        )
    )
    return value, steps


def _has_poles_for_ever(f, way):
    """Whether f blows up again and again, as tan x or 1/sen x do: at the quarter turns of some angle that never ends."""
    if not way.a.is_infinite or f.free_symbols - {way.x}:
        return False
    start = 30 if way.a is S.Infinity else -30
    for part in f.atoms(*WAVES):
        inside = lambdify(way.x, part.args[0], 'mpmath')
        for quarter in range(4):
            angle = (mpmath.floor(inside(start) / mpmath.pi) + quarter / 2) * mpmath.pi
            try:
                pole = float(mpmath.findroot(lambda x, inside=inside, angle=angle: inside(x) - angle, start))
            except (ValueError, ZeroDivisionError, OverflowError, TypeError):
                break
            steep = abs(inside(pole + 1e-4) - inside(pole)) * 1e4 or 1
            beside = [value_at(f, {way.x: pole + gap / float(steep)}) for gap in (1e-2, 1e-5)]
            if None not in beside and abs(pole) > 10 and abs(beside[1]) > 300 * abs(beside[0]):
                return True
    return False


def _scattered(f, way):
    """Whether f keeps swinging however close one looks."""
    if f.free_symbols - {way.x} or not f.has(*WAVES):
        return False
    spreads, lowest, even = [], [], []
    for digits in (3, 5, 7):
        near = way.near(way.sides[-1], digits)
        scale = near if way.a.is_infinite else near - way.a
        points = [near + scale * Rational(831 * i + 71 * i * i, 10000) for i in range(16)]
        values = [value_at(f, {way.x: float(point)}) for point in points]
        if any(value is None or isinstance(value, complex) for value in values):
            return False
        gaps = [b - a for a, b in zip(values, values[1:])]
        turns = sum(a * b < 0 for a, b in zip(gaps, gaps[1:]))
        spreads.append(max(values) - min(values))
        lowest.append(min(map(abs, values)) if min(values) * max(values) > 0 else 0)
        even.append(lowest[-1] > 0.15 * max(map(abs, values)))
        if turns < 4 or spreads[-1] < 0.05 * max(1e-3, max(map(abs, values))):
            return False
    dies_out = spreads[0] * 0.95 > spreads[1] > spreads[2] / 0.95
    grows = all(even) and lowest[0] * 5 < lowest[1] < lowest[2] / 5
    return not dies_out and not grows  # neither 1/x nor x/(2 + cos x) is without a limit


def _table(f, way):
    if f.free_symbols - {way.x}:
        return ''
    side = way.sides[-1]
    values = [number_near(f, way, side, digits) for digits in (1, 2, 3)]
    if None in values:
        return ''
    columns = 'c|' + 'c' * len(values)
    head = ' & '.join(decimal(way.near(side, digits).evalf(15), 5) for digits in (1, 2, 3))
    body = ' & '.join(decimal(value.evalf(15), 5) if value else '0' for value in values)
    return rf'\begin{{array}}{{{columns}}}{L(way.x)} & {head}\\ \hline f({L(way.x)}) & {body}\end{{array}}'


def _solve(f, way, board, moves, shown=None):
    """Carries the board's main line on until the limit is read off its parts. `shown` is how f was typed."""
    named = derived = False
    shown = shown or Typed(L(f), f.is_Add)
    while moves > 0:
        moves -= 1
        if not f.has(way.x):
            if not board.steps:
                board.on('Función constante', L(f), why=f'No depende de {way.x}.')
            return f
        try:
            value = tends(f, way)
        except Open as gap:
            form, where = gap.form, gap.where
        else:
            return _read_off(f, way, value, board)
        if form == 'sides':
            return _both_sides(f, way, board, moves, shown)
        if form == 'unknown':
            factored = factor_terms(f)
            if not (f.is_Add and factored.is_Mul):
                return None
            board.on('Sacar factor común', way.lim_of(factored))
            f, shown = factored, Typed(L(factored), False)
            continue
        if not named or form in POWERS:
            whole = shown.latex if where == f else L(where)
            board.steps.append(
                step(
                    f'Indeterminación {_form_name(form)}',
                    equal(whole, rf'\left[{BRACKETS[form]}\right]', sign=r'\to'),
                    '' if named else _WHY_OPEN.get(form, ''),
                )
            )
            named = True
        if form in POWERS and where == f:
            return _exponential(f, way, board, form, moves)
        if where != f:
            inside = _inside(f, where, way, board, moves)
            if inside is not None:
                return inside
        if way.side == '+-' and f.has(Abs) and _turns(f, way):
            return _both_sides(f, way, board, moves, shown)
        move = next_move(f, way, form, derived)
        if move is None:
            return None
        if _is_notable(move) and moves == MOST_MOVES - 1 and way.side == '+-':
            return _notable_from_both_sides(move, way, board, shown)
        for title, values, why in move.lines:
            if (title, why) == move.lines[-1][::2] and not move.then.has(way.x) and values[-1] != L(move.then):
                values = [*values, L(move.then)]
            if title == 'Regla de L’Hôpital' and derived:
                title, why = (
                    'L’Hôpital otra vez',
                    'Seguía saliendo una indeterminación. Sin ella la regla no se puede usar.',
                )
            board.on(title, *values, why=why)
        derived = derived or 'Hôpital' in title
        f = move.then
        shown = Typed(L(f), f.is_Add)
        way = move.way or way
    return None


def _is_notable(move):
    return move.lines[0][0] == 'Límite notable' and move.then == 1


def _notable_from_both_sides(move, way, board, shown):
    """A limit that every student knows by heart: only its two sides are left to name."""
    whole, board.left, board.steps = board.left, '', []
    left, right = (equal(way.only(side).lim(shown.latex, shown.is_sum), '1') for side in '-+')
    board.aside('Límite por la izquierda', left, why='Es un límite notable. ' + move.lines[0][2])
    board.steps.append(
        step(
            'Límite por la derecha', rows(right, f'{whole} = 1'), 'El límite existe solo si ambos laterales coinciden.'
        )
    )
    return move.then


_WHY_OPEN = {
    '0/0': '0/0 no es un número: hay que transformar la función.',
    '1^∞': 'La base se acerca a 1, pero se multiplica por sí misma cada vez más veces: hay que ver quién gana.',
    '∞−∞': 'Las dos partes crecen sin fin: depende de cuál crece más.',
    '0·∞': 'Un factor se anula y el otro crece sin fin: hay que ver quién gana.',
}


def _form_name(form):
    return {'0^0': '0⁰', '∞^0': '∞⁰'}.get(form, form)


def _turns(f, way):
    """Whether some |g| in f changes sign at the goal."""
    for bars in f.atoms(Abs):
        try:
            sign_near(bars.args[0], way)
        except Open:
            return True
    return False


def _read_off(f, way, value, board):
    """The last move: the parts settle the limit."""
    if isinstance(value, AccumBounds):
        if value.min == value.max:
            value = value.min
        else:
            return _oscillates(f, way, value, board)
    pole = _pole(f, way, value, board)
    if pole:
        return value
    x, a = way.x, way.a
    if value.is_finite and a.is_finite and not f.has(*JUMPS) and f.subs(x, a) == value:
        shown = plugged(f, x, a)
        first = board.left != ''
        board.on(
            f'Sustituir {x} = {spoken(a)}',
            *([shown, L(value)] if first and shown != L(value) else [L(value)]),
            why=f'La función es continua en {spoken(a)}: el límite es su valor.' if first else '',
        )
        return value
    squeezed = _squeeze(f, way, value, board)
    if squeezed:
        return value
    leader = leading_term(f, way) if f.is_Add and value.is_infinite else None
    if leader is not None:
        board.on(
            'Término que más crece',
            way.lim_of(leader),
            L(value),
            why=f'Al sacar {spoken(leader)} factor común, lo demás tiende a 0.',
        )
        return value
    shown = _parts_shown(f, way)
    board.on('Tomar límites', *([shown, L(value)] if shown and shown != L(value) else [L(value)]))
    return value


def _parts_shown(f, way):
    """The limits of the terms in their places: (3 + 0)/(2 − 0). Empty when there is nothing to show."""

    def terms(side):
        text = ''
        for term in side.as_ordered_terms() if side.is_Add else [side]:
            minus = term.could_extract_minus_sign()
            value = tends(-term if minus else term, way)
            if not value.is_finite or isinstance(value, AccumBounds):
                return None
            text += ('-' if minus else '+' if text else '') + L(value)
        return text

    above, below = fraction(f)
    try:
        top, bottom = terms(above), terms(below)
    except Open:
        return ''
    if top is None or bottom is None or not (above.is_Add or below.is_Add):
        return ''
    return top if below == 1 else rf'\frac{{{top}}}{{{bottom}}}'


def _pole(f, way, value, board):
    """A number over almost zero."""
    above, below = fraction(f)
    if not value.is_infinite or way.a.is_infinite or below == 1:
        return False
    try:
        if tends(below, way) != 0:
            return False
        top = tends(above, way)
        sign = sign_near(below, way)
    except Open:
        return False
    if not top.is_finite:
        return False
    x, a = way.x, way.a
    compare = {'+': f'{L(x)} > {L(a)}', '-': f'{L(x)} < {L(a)}'}.get(way.side, rf'{L(x)}\ne {L(a)}')
    zero = '0^+' if sign > 0 else '0^-'
    board.aside('Signo del denominador', rf'{compare} \;\Rightarrow\; {L(below)} {">" if sign > 0 else "<"} 0')
    board.on(
        'Dividir entre casi cero',
        rf'\left[\frac{{{L(top)}}}{{{zero}}}\right]',
        L(value),
        why=f'El numerador se acerca a {spoken(top)} y el denominador a 0: el cociente crece sin límite'
        f'{", en negativo" if value < 0 else ""}.',
    )
    return True


def _waves(f):
    return [part for part in f.atoms(sin, cos)]


def _squeeze(f, way, value, board):
    """A bounded factor times one that tends to 0."""
    if value != 0 or f.is_Add:
        return False
    bounded = bounded_factors(f, way)
    if not bounded:
        return False
    ranges = [(part, tends(part, way)) for part in bounded]
    board.steps.append(
        step('Acotar', rows(*(rf'{L(bounds.min)}\le {L(part)}\le {L(bounds.max)}' for part, bounds in ranges)))
    )
    board.on(
        'Teorema del emparedado',
        '0',
        why=f'{spoken(f / Mul(*bounded))} tiende a 0, y lo que lo multiplica está acotado: el producto queda atrapado junto a 0.',
    )
    return True


def _oscillates(f, way, bounds, board):
    if bounds.min.is_finite and bounds.max.is_finite:
        board.steps.append(
            step(
                'Oscila sin fin',
                equal(L(bounds.min), L(f), L(bounds.max), sign=r'\le'),
                'Cerca del punto la función recorre ese intervalo una y otra vez: no se acerca a ningún valor.',
            )
        )
    board.left = ''
    board.aside('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}')
    return nan


def _both_sides(f, way, board, moves, shown):
    """The two one-sided limits, and what they say together."""
    if way.side != '+-':
        return None
    whole, board.left = board.left or way.lim_of(f), ''
    found = []
    for side in ('-', '+'):
        own = way.only(side)
        start = own.lim(shown.latex, shown.is_sum)
        part = Board(start)
        value = _solve(f, own, part, moves, shown)
        if value is None:
            return None
        found.append(value)
        board.steps += _condensed(part, start, f'Límite por la {SIDE_NAMES[side]}')
    left, right = found
    if left == right and left is not nan:
        board.aside('Conclusión', whole, L(left), why='El límite existe solo si ambos laterales coinciden.')
        return left
    reason = 'El límite existe solo si ambos laterales coinciden.'
    if nan in found:
        board.aside('No existe', rf'{whole}\ \text{{no existe}}', why='Uno de los laterales no existe.')
    else:
        board.aside('No existe', rf'{L(left)}\ne {L(right)} \;\Rightarrow\; {whole}\ \text{{no existe}}', why=reason)
    return nan


def _condensed(part, left, title):
    """One side in one step: what it starts from, what it comes down to, and its value."""
    values = part.values
    if not values:
        return [{**one, 'title': title if one is part.steps[-1] else one['title']} for one in part.steps]
    shown = values if len(values) < 4 else [values[0], *values[-2:]]
    reasons = [one['why'] for one in part.steps if one.get('why') and not one['title'].startswith('Indeterminación')]
    return [step(title, equal(left, *shown), reasons[0] if reasons else '')]


def _exponential(f, way, board, form, moves):
    """f^g through the exponential: e^L, with L the limit of g·(f − 1) or of g·ln f."""
    base, power = f.as_base_exp()
    whole = board.left or way.lim_of(f)
    board.left = ''
    if form == '1^∞':
        inside = power * (base - 1)
        title, why = 'Pasar a exponencial', 'Con 1^∞, el límite de f^g es e^L, donde L es el límite de g·(f − 1).'
        shown = _grouped(power, base - 1)
    else:
        inside = power * log(base)
        title, why = 'Pasar a exponencial', 'f^g = e^(g·ln f), y basta con hallar el límite L del exponente.'
        shown = L(inside)
    board.steps.append(step(title, rows(f'{whole} = e^L', f'L = {way.lim(shown)}'), why))
    simple = together(inside) if form == '1^∞' else inside
    if simple.is_rational_function(way.x):
        simple = cancel(simple)
        value = rational_limit(simple, way)
        if value is not None:
            board.steps.append(
                step(
                    'Calcular el exponente',
                    equal('L', way.lim_of(simple), L(value)) if simple.has(way.x) else equal('L', L(value)),
                )
            )
    else:
        value = None
    if value is None:
        part = Board('L')
        value = _solve(simple, way, part, moves)
        if value is None or value is nan:
            return None
        board.steps += part.steps
    outcome = exp(value) if value.is_finite else (S.Infinity if value > 0 else S.Zero)
    board.aside(
        'Volver al límite', whole, *([f'e^{{{L(value)}}}'] if L(outcome) != f'e^{{{L(value)}}}' else []), L(outcome)
    )
    return outcome


def _grouped(power, rest):
    return L(power) + (rf'\left({L(rest)}\right)' if rest.is_Add else rf'\cdot {L(rest)}')


def _inside(f, where, way, board, moves):
    """An indeterminate part inside a continuous function, or a term of a sum: its own limit first."""
    if (f.is_Function or isinstance(f, exp) or f.is_Pow and not f.exp.has(way.x)) and len(f.args) < 3:
        inner = f.args[0]
        whole = board.left or way.lim_of(f)
        board.left = ''
        part = Board(way.lim_of(inner))
        value = _solve(inner, way, part, moves)
        if value is None or value is nan:
            return None
        part.steps = [one for one in part.steps if not one['title'].startswith('Indeterminación')] or part.steps
        dummy = Symbol('u', real=True)
        try:
            outcome = tends(f.subs(inner, dummy), Way(dummy, value))
        except Open:
            return None
        board.steps += part.steps
        board.aside('Volver a la función', whole, L(outcome), why='Es continua: el límite entra en ella.')
        return outcome
    if f.is_Add and f.is_rational_function(way.x) is False:
        parts = [term for term in f.args if term.has(where)]
        others = f - Add(*parts)
        if len(parts) != 1 or others == 0:
            return None
        try:
            rest = tends(others, way)
        except Open:
            return None
        if not rest.is_finite or isinstance(rest, AccumBounds):
            return None
        whole = board.left or way.lim_of(f)
        part = Board(way.lim_of(parts[0]))
        value = _solve(parts[0], way, part, moves)
        if value is None or value is nan:
            return None
        board.left = ''
        board.steps += [one for one in part.steps if not one['title'].startswith('Indeterminación')]
        board.aside('Sumar los límites', whole, L(rest + value), why='El límite de una suma es la suma de los límites.')
        return rest + value
    return None
