"""How the sums and products of the classroom are worked out."""

from itertools import product

from sympy import (
    Add,
    Dummy,
    Poly,
    S,
    Symbol,
    apart,
    binomial,
    cancel,
    expand,
    factor,
    factorial,
    fraction,
    harmonic,
    log,
    simplify,
    summation,
)
from sympy.concrete.gosper import gosper_term

from tv_board import Board, plugged
from tv_core import spoken, steps_ending_in, sym
from tv_core import to_latex as L
from tv_integral_moves import bracketed

WRITTEN_OUT = 7


def sum_steps(term, k, lower, upper, value, shown):
    return _first(SUMS, term, k, lower, upper, value, shown)


def product_steps(term, k, lower, upper, value, shown):
    return _first(PRODUCTS, term, k, lower, upper, value, shown)


def _first(rules, term, k, lower, upper, value, shown):
    for rule in rules:
        board = Board(shown)
        if rule(term, k, lower, upper, value, board):
            steps = steps_ending_in(board.steps, L(value))
            if steps:
                return steps
    board = Board(shown)
    board.on('Resultado sin deducción', L(value), why='No sale de las fórmulas de clase: se da el valor sin deducirlo.')
    return board.steps


def _written_out(sign):
    def rule(term, k, lower, upper, value, board):
        """A few terms are simply written down."""
        if not (lower.is_Integer and upper.is_Integer and upper - lower < WRITTEN_OUT):
            return False
        parts = [L(term.subs(k, index)) for index in range(int(lower), int(upper) + 1)]
        if sign != '+':
            parts = [rf'\left({part}\right)' if '+' in part or '-' in part else part for part in parts]
        if len(parts) > 1:
            line = parts[0] + ''.join(
                (f' {part}' if part.startswith('-') else f' + {part}') if sign == '+' else rf'\cdot {part}'
                for part in parts[1:]
            )
            board.on('Escribir los términos' if sign == '+' else 'Escribir los factores', line)
        board.on('Sumar' if sign == '+' else 'Multiplicar', L(value))
        return True

    return rule


def _long_sum(term, k, lower, upper, value, board):
    """Many terms without a formula: the first ones, the last one, and the total."""
    if not (lower.is_Integer and upper.is_Integer):
        return False
    parts = [L(term.subs(k, at)) for at in (lower, lower + 1, lower + 2, upper)]
    if any(part.startswith('-') for part in parts):
        return False
    board.on('Escribir los términos', rf'{parts[0]} + {parts[1]} + {parts[2]} + \cdots + {parts[3]}')
    board.on(
        f'Sumar los {upper - lower + 1} términos', L(value), why='Sin una fórmula para el total, se suman uno a uno.'
    )
    return True


def common_ratio(term, k):
    """The constant quotient of consecutive terms, or None."""
    if not term.has(k) or term.is_polynomial(k):
        return None
    quotient = simplify(term.subs(k, k + 1) / term)
    return None if quotient.has(k) else quotient


def _geometric(term, k, lower, upper, value, board):
    ratio = common_ratio(term, k)
    if ratio is None:
        return False
    first = term.subs(k, lower)
    named = '' if ratio == sym('r') else rf',\quad r = {L(ratio)}'
    board.aside(
        'Primer término y razón',
        f'a = {L(first)}{named}',
        why=f'La suma empieza en {k} = {spoken(lower)}, y cada término es el anterior multiplicado por r.',
    )
    if upper is S.Infinity:
        if ratio.is_number and not abs(ratio) < 1:
            board.on('Serie geométrica', L(value), why='Diverge porque |r| ≥ 1: los términos no tienden a 0.')
            return value.is_infinite
        board.on(
            'Serie geométrica',
            r'\frac{a}{1-r}',
            why='Converge porque |r| < 1.' if ratio.is_number else 'Solo si |r| < 1.',
        )
        size = f'{abs(ratio).p}/{abs(ratio).q}' if ratio.is_Rational else _wrapped(ratio)
        board.on('Sustituir', _over(first, f'1{"+" if ratio.is_Rational and ratio < 0 else "-"}{size}'), L(value))
        return True
    count = expand(upper - lower + 1)
    board.on('Suma geométrica', r'a\cdot\frac{r^N-1}{r-1}', why=f'Hay N = {spoken(count)} términos.')
    power = rf'{_wrapped(ratio)}^{{{L(count)}}}'
    front = '' if first == 1 else _wrapped(first) + r'\cdot '
    board.on('Sustituir', rf'{front}\frac{{{power}-1}}{{{_wrapped(ratio)}-1}}')
    board.on('Simplificar', L(value))
    return True


def _over(above, below):
    return (
        rf'\frac{{{above.p}/{above.q}}}{{{below}}}'
        if above.is_Rational and above.q != 1
        else rf'\frac{{{L(above)}}}{{{below}}}'
    )


def _wrapped(value):
    if value.is_Rational and value.q != 1 and value > 0:
        return rf'\left({L(value)}\right)'
    return L(value) if value.is_Symbol or value.is_Integer and value >= 0 else rf'\left({L(value)}\right)'


def _powers(term, k, lower, upper, value, board):
    """A polynomial, through the formulas for Σ1, Σk, Σk² and Σk³."""
    if not term.is_polynomial(k) or upper is S.Infinity or not lower.is_Integer or lower not in (0, 1):
        return False
    polynomial = Poly(expand(term), k)
    if polynomial.degree() > 4:
        return False
    sign = rf'\sum_{{{L(k)}={L(lower)}}}^{{{L(upper)}}}'
    terms = [(power, factor_) for (power,), factor_ in polynomial.terms()]
    if len(terms) > 1 or terms[0][1] != 1:
        line = ''
        for power, factor_ in terms:
            minus = factor_.could_extract_minus_sign()
            size = -factor_ if minus else factor_
            line += (' - ' if line else '-') if minus else (' + ' if line else '')
            line += ('' if size == 1 else bracketed(size)) + f'{sign} {L(k**power)}'
        board.on('Separar la suma', line, why='La suma se reparte, y los números que multiplican salen fuera.')
    for power, _ in terms:
        title, why = _POWER_TITLE.get(power, 'Suma de potencias'), _POWER_WHY.get(power, '')
        last = Symbol('n', integer=True, positive=True)
        formula = _power_sum(power, lower, last)
        shown = [plugged(formula, last, upper)] if upper.is_number and power else []
        if len(terms) == 1 and terms[0][1] == 1:
            board.on(title, *shown, L(value), why=why)
            return True
        board.aside(title, f'{sign} {L(k**power)}', *shown, L(formula.subs(last, upper)), why=why)
    board.on('Sustituir y simplificar', L(value))
    return True


_POWER_TITLE = {0: 'Suma de unos', 1: 'Suma de los primeros números', 2: 'Suma de cuadrados', 3: 'Suma de cubos'}
_POWER_WHY = {
    0: 'Hay tantos unos como términos.',
    1: 'El primero y el último suman lo mismo que el segundo y el penúltimo.',
    3: 'Es el cuadrado de la suma 1 + 2 + … + n.',
}


def _power_sum(power, lower, upper):
    index = Dummy('j', integer=True)
    return factor(summation(index**power, (index, lower, upper)))


def _telescoping(term, k, lower, upper, value, board):
    """g(k) − g(k + m): what stays are the first and the last terms."""
    found = _difference(term, k)
    if found is None:
        return False
    g, gap, title, why = found
    pair = lambda at: rf'\left({L(g.subs(k, at))}{_minus(g.subs(k, at + gap))}\right)'  # noqa: E731
    board.aside(title, L(term), f'{L(g)}{_minus(g.subs(k, k + gap))}', why=why)
    last = upper if upper is not S.Infinity else Symbol('N', integer=True, positive=True)
    ending = rf' + \cdots + {pair(last)}' if last is upper else r' + \cdots'
    board.on('Escribir los términos', f'{pair(lower)} + {pair(lower + 1)}{ending}')
    stays = Add(*(g.subs(k, lower + i) for i in range(gap)))
    leaves = Add(*(g.subs(k, last + 1 + i) for i in range(gap)))
    reason = 'La suma es telescópica: solo quedan el principio y el final.'
    if upper is S.Infinity:
        if simplify(stays - value) != 0:
            board.on('Cancelar', rf'\lim_{{N\to\infty}}\left({L(stays - leaves)}\right)', L(value), why=reason)
        else:
            board.on(
                'Cancelar', L(value), why='La suma es telescópica: solo queda el principio, porque el final tiende a 0.'
            )
        return True
    kept = ''.join((' + ' if i else '') + L(g.subs(k, lower + i)) for i in range(gap))
    kept += ''.join(_minus(g.subs(k, last + 1 + i)) for i in range(gap))
    board.on('Cancelar', kept, why=reason)
    if L(value).replace(' ', '') != kept.replace(' ', ''):
        board.on('Simplificar', L(value))
    return True


def _minus(expression):
    text = L(expression)
    return (
        f' + {text[1:].strip()}'
        if text.startswith('-')
        else rf' - \left({text}\right)' if expression.is_Add else f' - {text}'
    )


def _difference(term, k):
    """(g, m, title, reason) with term = g(k) − g(k + m), or None."""
    if isinstance(term, log):
        above, below = fraction(cancel(term.args[0]))
        for m in (1, 2):
            if expand(above.subs(k, k + m) - below) == 0:
                return (
                    log(above),
                    m,
                    'Logaritmo de un cociente',
                    'El logaritmo de un cociente es una resta de logaritmos.',
                )
            if expand(below.subs(k, k + m) - above) == 0:
                return (
                    -log(below),
                    m,
                    'Logaritmo de un cociente',
                    'El logaritmo de un cociente es una resta de logaritmos.',
                )
        return None
    if term.is_Add and len(term.args) == 2:
        for (first, second), m in product((term.args, term.args[::-1]), (1, 2)):
            if expand(first.subs(k, k + m) + second) == 0:
                return first, m, 'Reconocer la resta', 'Cada término cancela una parte de otro posterior.'
    if not term.is_rational_function(k) or term.is_polynomial(k):
        return None
    parts = Add.make_args(apart(term, k))
    if len(parts) != 2:
        g = gosper_term(term, k)
        why = 'Se busca una resta de dos términos seguidos: así cada uno cancela una parte del siguiente.'
        return None if g is None else (factor(-g * term), 1, 'Escribir como resta', why)
    for first, second in (parts, parts[::-1]):
        for m in (1, 2, 3, 4):
            if simplify(first.subs(k, k + m) + second) == 0:
                return (
                    first,
                    m,
                    'Fracciones parciales',
                    'Escrito como resta, cada término cancela una parte de otro posterior.',
                )
    return None


def _known_series(term, k, lower, upper, value, board):
    if upper is not S.Infinity:
        return False
    if simplify(term * k**2).is_number and lower == 1:
        board.on('Serie conocida', L(value), why='Σ 1/k² = π²/6: es el problema de Basilea, que resolvió Euler.')
        return True
    power = -simplify(k * term.diff(k) / term) if not term.has(factorial, log) and term.has(k) else k
    if power.is_number and power.is_real:
        if power <= 1:
            board.on(
                'Serie armónica' if power == 1 else 'Serie de potencias inversas',
                L(value),
                why='Σ 1/k^p solo converge si p > 1.',
            )
            return value.is_infinite
        board.on('Función zeta', L(value), why='Σ 1/k^p con p > 1 converge; su valor se llama ζ(p).')
        return True
    if term.has(factorial):
        base = common_ratio(simplify(term * factorial(k)), k) if simplify(term * factorial(k)).has(k) else S.One
        if base is not None and not simplify(term * factorial(k)).has(factorial):
            board.aside('Serie de la exponencial', r'\sum_{k=0}^{\infty}\frac{x^k}{k!}', 'e^x')
            board.on('Sustituir', L(value), why='' if base == sym('x') else f'Aquí x = {spoken(base)}.')
            return True
    alternating = simplify(term * (-1) ** k * k)
    if alternating in (1, -1) and lower == 1:
        board.aside('Serie del logaritmo', r'\ln(1+x)', r'\sum_{k=1}^{\infty}\frac{(-1)^{k+1}x^k}{k}')
        board.on('Sustituir x = 1', L(value))
        return True
    return False


def _named(term, k, lower, upper, value, board):
    """Sums that have a name."""
    if value == harmonic(upper) and not upper.is_number:
        board.on('Número armónico', L(value), why='No hay una fórmula más corta: se le dio nombre, Hₙ.')
        return True
    if term == binomial(upper, k) and lower == 0:
        board.aside(
            'Binomio de Newton', rf'(1+1)^{{{L(upper)}}}', board.left, why='Con a = b = 1 todas las potencias valen 1.'
        )
        board.on('Sumar', L(value))
        return True
    return False


def _grows(term, k, lower, upper, value, board):
    """Terms that do not tend to 0 cannot have a finite sum."""
    if upper is not S.Infinity or not value.is_infinite or not term.is_polynomial(k):
        return False
    board.aside(
        'Los términos no tienden a 0',
        rf'\lim_{{{L(k)}\to\infty}} {bracketed(term)} \ne 0',
        why='Sin eso, una serie no puede converger.',
    )
    board.on('Diverge', L(value))
    return True


def _factorial_product(term, k, lower, upper, value, board):
    """c·k^p, led back to n!."""
    if upper is S.Infinity or lower != 1 or not term.is_polynomial(k):
        return False
    polynomial = Poly(term, k)
    if len(polynomial.terms()) != 1:
        return False
    (((power,), number),) = polynomial.terms()
    if power == 0:
        board.on('Potencia', L(value), why=f'El mismo factor, repetido {spoken(upper)} veces.')
        return True
    if number != 1:
        board.on(
            'Separar los factores', rf'{_wrapped(number)}^{{{L(upper)}}}\prod_{{{L(k)}=1}}^{{{L(upper)}}} {L(k**power)}'
        )
    board.on('Factorial', L(value), why=f'1·2·3·…·{spoken(upper)} es el factorial de {spoken(upper)}.')
    return True


def _telescoping_product(term, k, lower, upper, value, board):
    above, below = fraction(cancel(term))
    if not below.has(k) or not above.has(k):
        return False
    rising = expand(below.subs(k, k + 1) - above) == 0
    if not rising and expand(above.subs(k, k + 1) - below) != 0:
        return False
    fractions = [rf'\frac{{{L(above.subs(k, lower + i))}}}{{{L(below.subs(k, lower + i))}}}' for i in range(3)]
    ending = (
        rf'\cdots\frac{{{L(above.subs(k, upper))}}}{{{L(below.subs(k, upper))}}}'
        if upper is not S.Infinity
        else r'\cdots'
    )
    board.on('Escribir los factores', r'\cdot'.join(fractions) + ending)
    board.on(
        'Cancelar', L(value), why='Cada numerador se cancela con un denominador vecino: quedan el principio y el final.'
    )
    return True


SUMS = (_written_out('+'), _grows, _powers, _geometric, _telescoping, _known_series, _named, _long_sum)
PRODUCTS = (_written_out('·'), _factorial_product, _telescoping_product)
