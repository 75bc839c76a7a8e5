"""The limit of an expression read off the limits of its parts, or the reason why they do not settle it."""

from dataclasses import dataclass, replace
from functools import cmp_to_key, lru_cache

from sympy import (
    AccumBounds,
    Add,
    And,
    Expr,
    Float,
    Heaviside,
    Integer,
    Mod,
    Mul,
    Or,
    Piecewise,
    Poly,
    Pow,
    Rational,
    S,
    Symbol,
    acot,
    atan,
    binomial,
    cancel,
    ceiling,
    cos,
    cot,
    csc,
    exp,
    factorial,
    false,
    floor,
    frac,
    fraction,
    gamma,
    log,
    nan,
    oo,
    sec,
    sign,
    sin,
    tan,
    tanh,
    true,
    zoo,
)
from sympy.core.relational import Relational

from tv_core import to_latex
from tv_measure import UNCLEAR, Measure, vanishes
from tv_names import power as real_power
from tv_values import exact_at, is_odd_root

WAVES = (sin, cos, tan, sec, csc, cot)
JUMPS = (floor, ceiling, frac, sign, Heaviside, Piecewise, Mod, acot)


@dataclass(frozen=True)
class Way:
    """The variable on its way to a point: from the right ('+'), from the left ('-') or from both sides ('+-')."""

    x: Symbol
    a: Expr
    side: str = '+-'
    known: tuple = ()  # parts of the function whose limits were worked out, with these

    def __post_init__(self):
        if self.a.is_infinite:
            object.__setattr__(self, 'side', '-' if self.a is S.Infinity else '+')

    @property
    def sides(self):
        return ('-', '+') if self.side == '+-' else (self.side,)

    def only(self, side):
        return replace(self, side=side)

    def near(self, side, digits, slow=False):
        """A point close to the goal, at no special place of a periodic function; a slow approach suits exponentials."""
        if self.a.is_infinite:
            far = Integer(20 * digits if slow else 1371 * 10**digits // 1000)  # whole, for sequences
            return far if self.a is S.Infinity else -far
        away = Rational(1, 20 * digits) if slow else Rational(1371, 10000) / 10**digits
        return self.a + (away if side == '+' else -away)

    def lim(self, shown, add=False):
        """LaTeX of the limit of something shown; a sum stands in brackets."""
        goal = to_latex(self.a)
        if not self.a.is_infinite and self.side != '+-':
            goal = (
                rf'{goal}^{self.side}'
                if self.a.is_Atom and (self.a.is_Integer or not self.a.is_Rational)
                else rf'\left({goal}\right)^{self.side}'
            )
        return rf'\lim_{{{to_latex(self.x)}\to {goal}}}' + (rf'\left({shown}\right)' if add else f' {shown}')

    def lim_of(self, f):
        return self.lim(to_latex(f), f.is_Add or f.could_extract_minus_sign())

    def lim_quotient(self, above, below):
        """The quotient as it stands, without cancelling anything."""
        if below == 1:
            return self.lim_of(above)
        return self.lim(rf'\frac{{{to_latex(above)}}}{{{to_latex(below)}}}')


class Open(Exception):
    """The parts do not settle the limit: `form` is an indeterminate form, 'sides' (they differ) or 'unknown'."""

    def __init__(self, form, where=None):
        super().__init__(form)
        self.form = form
        self.where = where


def tends(f, way):
    """The limit of f in the extended reals (an AccumBounds when it oscillates). Raises Open when the parts leave it open."""
    try:
        return _tends(f, way)
    except Open as gap:
        if gap.form != 'sides' or way.side != '+-':
            raise
    return _same(_tends(f, way.only(side)) for side in way.sides)


def _tends(f, way):
    if not f.has(way.x):
        return f
    if f == way.x:
        return way.a
    for part, limit in way.known:
        if f == part:
            return limit
    if not way.a.is_infinite and not f.has(*JUMPS) and not _has_double_power(f, way.x):
        value = exact_at(f, {way.x: way.a})
        if value.is_extended_real and value.is_finite and not value.has(AccumBounds, nan, zoo, oo):
            return value
    if f.is_Add:
        return _total(f, [settled(term, way) for term in f.args], way)
    if f.is_Mul:
        above, below = fraction(f)
        if below != 1:
            return _quotient(f, above, below, way)
        return _product(f, [tends(factor, way) for factor in f.args])
    if isinstance(f, exp) or f.is_Pow:
        return _power(f, way)
    if isinstance(f, Piecewise):
        return _same(tends(_branch(f, way, side), way.only(side)) for side in way.sides)
    if f.is_Function and (len(f.args) == 1 or isinstance(f, Heaviside)):
        return _function(f, way)
    raise Open('unknown', f)


def on_one_piece(f, way):
    """f without its functions in pieces, each as the piece that holds close to the goal.

    None where the two sides have different ones, or no piece is known to hold.
    """
    while pieces := [part for part in f.atoms(Piecewise) if part.has(way.x)]:
        try:
            f = f.xreplace({part: _same(_branch(part, way, side) for side in way.sides) for part in pieces})
        except Open:
            return None
    return f


def sign_near(f, way):
    """1 or -1, the sign of f close to the goal; raises Open when it differs from side to side."""
    return _same(_one_sign(f, way, side) for side in way.sides)


def number_near(f, way, side, digits):
    """f close to the goal as a real number; None where it has none, or where too much cancels to tell."""
    for point in _points_near(f, way, side, digits):
        found = reading_at(f, way.x, point, digits)
        if is_known(found):
            return Float._new(found[0]._mpf_, 70) if found[0] else S.Zero
    return None


def has_values(f, way, side):
    """Whether f has a value close to the goal, where every part of its formula is real. A doubt counts as one."""
    powers = [part for part in f.atoms(Pow) if part.exp.has(way.x) and part.base.has(way.x)]
    if any((number_near(part.base, way, side, 6) or 0) < 0 for part in powers):
        return False  # x^(1/x) has values at −1/2, −1/4, …, but along no stretch
    is_in_doubt = False
    for digits in (6, 3):
        for point in _points_near(f, way, side, digits):
            found = _measured(f).bounds(way.x, point, 40)
            if isinstance(found, tuple):
                return True
            is_in_doubt = is_in_doubt or found is UNCLEAR
    return is_in_doubt


def reading_at(f, x, point, digits):
    """f at an exact point, as (value, error): with so many digits that the value is known, or that more are of no use."""
    for reach in (40, 60 + 2 * digits, 200 + 40 * digits if digits < 30 else 8 * digits):
        found = _measured(f).bounds(x, point, reach)
        if found is None or found is not UNCLEAR and found[1] <= 1e-18 * abs(found[0]):
            break
    return found


def is_known(reading):
    """Whether a reading is a value, and not only what rounding left of terms that cancel."""
    return isinstance(reading, tuple) and (reading[1] <= 1e-3 * abs(reading[0]) or reading[1] < 1e-30)


def endless_waves(f, way):
    """The sines and their like in f whose angles grow without end on the way."""

    def is_endless(wave):
        try:
            return tends(wave.args[0], way).is_infinite
        except Open as gap:
            return gap.form != 'sides' or any(tends(wave.args[0], way.only(side)).is_infinite for side in way.sides)

    return [wave for wave in f.atoms(*WAVES) if is_endless(wave)]


def _points_near(f, way, side, digits):
    """Where f is looked at: also less far out, for what exponentials cancel there can still be counted."""
    plain = [way.near(side, digits), way.near(side, digits, slow=True)]
    return plain[1:] if f.has(factorial, binomial, gamma) else plain


@lru_cache(64)
def _measured(f):
    return Measure(f)


def with_positive_radicands(f, way):
    """∛u as −∛(−u) where u is negative on the way, which comes from one side: SymPy reads only that as a student does."""

    def turned(root):
        negative = (number_near(root.base, way, way.side, 7) or 0) < 0
        return S.NegativeOne**root.exp.p * Pow(-root.base, root.exp) if negative else root

    return f.replace(is_odd_root, turned)


def leading_term(f, way):
    """The term of a sum that outgrows all others at ±∞, or None."""
    if not way.a.is_infinite:
        return None
    terms = f.args if way.a is S.Infinity else [term.subs(way.x, -way.x) for term in f.args]
    _, leaders = leaders_of(terms, way.x)
    return f.args[leaders[0]] if len(leaders) == 1 else None


def leaders_of(terms, x):
    """How the terms of a sum that grow most do, and their places. A bounded factor can only hold a term back."""
    bounded = [Mul(*(part for part in Mul.make_args(term) if not isinstance(part, BOUNDED))) for term in terms]
    rates = [growth(term, x) for term in bounded]
    if None in rates:
        return None, []
    best = max(rates, key=cmp_to_key(compare_rates))
    leaders = [place for place, rate in enumerate(rates) if compare_rates(rate, best) == 0]
    return (None, []) if any(bounded[place] != terms[place] for place in leaders) else (best, leaders)


BOUNDED = (sin, cos, atan, tanh)
# Places in the list of rates that `growth` gives.
EXPONENTIAL, POWER, LOGARITHM = 4, 5, 6
CONSTANT = (S.Zero,) * 7


def growth(f, x):
    """How f grows as x → ∞: the coefficients of x⁴, x³, x², x·ln x, x, ln x and ln ln x in its logarithm. None when unknown."""
    if not f.has(x):
        return CONSTANT
    if f == x:
        return _rates({POWER: 1})
    if f.is_Mul:
        parts = [growth(factor_, x) for factor_ in f.args]
        return None if None in parts else tuple(Add(*column) for column in zip(*parts))
    if f.is_Add:
        best, leaders = leaders_of(f.args, x)
        if len(leaders) < 2:
            return best
        signs = [number_near(f.args[place], Way(x, S.Infinity), '-', 7) for place in leaders]
        is_one = None not in signs and len({value > 0 for value in signs}) == 1
        return best if is_one else None  # √(x² + 1) − x: the leaders cancel
    if isinstance(f, binomial):
        return growth(f.rewrite(factorial), x)
    if isinstance(f, factorial) and (line := f.args[0].as_poly(x)) and line.degree() == 1 and line.LC().is_positive:
        times, more = line.all_coeffs()
        return _rates({3: times, EXPONENTIAL: times * (log(times) - 1), POWER: more + S.Half})  # Stirling's formula
    if isinstance(f, exp) or f.is_Pow:
        base, power = f.as_base_exp()
        if power.is_number:
            inner = growth(base, x)
            return inner and tuple(power * part for part in inner)
        if power == x and base == x:
            return _rates({3: 1})
        if base.has(x):
            return _nearly_fixed(base, power, x)
        if not (base.is_number and base.is_positive and power.is_polynomial(x)) or Poly(power, x).degree() > 4:
            return None
        rates = Poly(power, x).as_dict()
        return _rates(
            {
                {4: 0, 3: 1, 2: 2, 1: EXPONENTIAL}[degree]: rate * log(base)
                for (degree,), rate in rates.items()
                if degree
            }
        )
    if isinstance(f, log):
        inner = growth(f.args[0], x)
        if inner is None or compare_rates(inner, CONSTANT) <= 0 or any(inner[:4]):
            return None
        return _rates({POWER: 1}) if inner[EXPONENTIAL] != 0 else _rates({LOGARITHM: 1}) if inner[POWER] != 0 else None
    return None


def _nearly_fixed(base, power, x):
    """x^(1 + 1/x) grows like x, since (ln x)/x tends to 0."""
    try:
        settled = tends(power, Way(x, S.Infinity))
    except Open:
        return None
    rates = growth(base, x), growth((power - settled) * log(base), x) if settled.is_Rational else None
    return None if None in rates or compare_rates(rates[1], CONSTANT) >= 0 else tuple(settled * one for one in rates[0])


def _rates(known):
    return tuple(S(known.get(place, 0)) for place in range(7))


def compare_rates(one, other):
    """1, 0 or −1: which grows faster. Equal rates may be written in two ways: ½·ln 4 is ln 2."""
    for left, right in zip(one, other):
        if left == right:
            continue
        if not (left.is_number and right.is_number):
            raise Open('unknown')
        gap = float(left) - float(right)
        if abs(gap) > 1e-9 * max(1, abs(float(left))) or not vanishes(left - right):
            return 1 if gap > 0 else -1
    return 0


def _has_double_power(f, x):
    return any(part.exp.has(x) and part.base.has(x) for part in f.atoms(Pow))


def _same(values):
    first, *others = values
    if any(other != first for other in others):
        raise Open('sides')
    return first


def _one_sign(f, way, side):
    if not (f.free_symbols - {way.x}):
        for digits in (7, 4):
            value = number_near(f, way, side, digits)
            if value:
                return 1 if value > 0 else -1
    elif f.is_Mul:
        found = 1
        for factor in f.args:
            found *= _one_sign(factor, way, side)
        return found
    elif f.is_positive or f.is_negative:
        return 1 if f.is_positive else -1
    elif way.a.free_symbols and not (moved := f.subs(way.x, way.a + way.x)).free_symbols - {way.x}:
        return _one_sign(moved, Way(way.x, S.Zero), side)
    raise Open('unknown', f)


def _branch(f, way, side):
    for value, condition in f.args:
        if _holds_near(condition, way.only(side)):
            return value
    raise Open('unknown', f)


def _holds_near(condition, way):
    """Whether a condition holds from some place on."""
    if isinstance(condition, (And, Or)):
        return (all if isinstance(condition, And) else any)(_holds_near(part, way) for part in condition.args)
    if condition in (true, false) or not isinstance(condition, Relational):
        return condition == true
    gap = condition.lhs - condition.rhs
    value = tends(gap, way)
    if value.is_extended_nonzero is None or isinstance(value, AccumBounds):
        raise Open('unknown', condition)
    side = 0 if gap == 0 else sign_near(gap, way) if value == 0 else 1 if value.is_extended_positive else -1
    return side in {'<': (-1,), '<=': (-1, 0), '>': (1,), '>=': (0, 1), '==': (0,), '!=': (-1, 1)}[condition.rel_op]


def _total(f, values, way):
    if any(value is S.Infinity for value in values) and any(value is S.NegativeInfinity for value in values):
        leader = leading_term(f, way)
        if leader is None:
            raise Open('∞−∞', f)
        return values[f.args.index(leader)]
    if sum(isinstance(value, AccumBounds) for value in values) > 1 or any(map(_is_unbounded, values)):
        raise Open('unknown', f)
    swing = next((value for value in values if isinstance(value, AccumBounds)), None)
    if swing is None or any(value.is_infinite for value in values):
        return _known(Add(*(value for value in values if value is not swing)), f)
    rest = Add(*(value for value in values if value is not swing))
    return AccumBounds(swing.min + rest, swing.max + rest)


def _product(f, values):
    infinite = [value for value in values if value.is_infinite]
    if any(value == 0 for value in values):
        if infinite:
            raise Open('0·∞', f)
        if any(_is_unbounded(value) for value in values):
            raise Open('unknown', f)
        return S.Zero
    if sum(isinstance(value, AccumBounds) for value in values) > 1:
        raise Open('unknown', f)
    return _stretched(values, f)


def _stretched(values, f):
    """A product, in which at most one value is a range."""
    swing = next((value for value in values if isinstance(value, AccumBounds)), None)
    if swing is None:
        return _known(Mul(*values), f)
    scale = Mul(*(value for value in values if value is not swing))
    if scale.is_infinite and (swing.min.is_positive or swing.max.is_negative):
        return scale if swing.min.is_positive else -scale
    if scale == 0:
        return S.Zero
    if not scale.is_finite or not (scale.is_positive or scale.is_negative):
        raise Open('unknown', f)
    ends = (swing.min * scale, swing.max * scale)
    return AccumBounds(*(ends if scale.is_positive else ends[::-1]))


def _is_unbounded(value):
    """The range of something like tan x at infinity, which no small factor can tame."""
    return isinstance(value, AccumBounds) and not (value.min.is_finite and value.max.is_finite)


def bounded_factors(f, way):
    """The factors that swing between two finite values."""
    found = []
    for part in Mul.make_args(fraction(f)[0]):
        try:
            value = tends(part, way)
        except Open:
            continue
        if isinstance(value, AccumBounds) and not _is_unbounded(value):
            found.append(part)
    return found


def _quotient(f, above, below, way):
    try:
        top = tends(above, way)
    except Open:
        tame = bounded_factors(f, way) if above.is_Mul else []
        if tame and tends(f / Mul(*tame), way) == 0:
            return S.Zero
        raise
    bottom = tends(below, way)
    if bottom == 0:
        if top == 0:
            raise Open('0/0', f)
        if isinstance(top, AccumBounds) or bottom.free_symbols:
            raise Open('unknown', f)
        return _signed(top, way) * sign_near(below, way) * oo
    if bottom.is_infinite:
        if top.is_infinite:
            raise Open('∞/∞', f)
        if _is_unbounded(top):
            raise Open('unknown', f)
        return S.Zero
    if isinstance(bottom, AccumBounds):
        if isinstance(top, AccumBounds) or not (bottom.min.is_positive or bottom.max.is_negative):
            raise Open('unknown', f)
        return _stretched([top, AccumBounds(1 / bottom.max, 1 / bottom.min)], f)
    return _stretched([top, 1 / bottom], f)


def _signed(value, way):
    if value.is_extended_positive or value.is_extended_negative:
        return 1 if value.is_extended_positive else -1
    raise Open('unknown', value)


def _power(f, way):
    base, power = f.as_base_exp()
    b, p = settled(base, way), settled(power, way)
    if isinstance(p, AccumBounds) or (isinstance(b, AccumBounds) and not p.is_Integer):
        raise Open('unknown', f)
    if (b == 0 or b.is_infinite) and p.is_finite and p != 0 and not (p.is_positive or p.is_negative):
        raise Open('unknown', f)
    if not power.has(way.x):
        if b == 0 and p.is_negative:
            return sign_near(f, way) * oo
        if b is S.NegativeInfinity and is_odd_root(f):
            return S.NegativeOne**p.p * oo**p
        return _known(b ** p if isinstance(b, AccumBounds) or b.is_infinite else real_power(b, p), f)
    if p.is_infinite:
        if b == 1:
            raise Open('1^∞', f) if base.has(way.x) else Open('unknown', f)
        if b == 0 or b.is_infinite:
            grows = (b == 0) == (p is S.NegativeInfinity)
            return S.Infinity if grows else S.Zero
        if b == -1 and base == -1:
            return AccumBounds(-1, 1)
        if b.is_negative and (1 + b).is_positive and p is S.Infinity:
            return S.Zero
        if not b.is_positive or (b - 1).is_nonzero is None:
            raise Open('unknown', f)
        return S.Infinity if (b > 1) == (p is S.Infinity) else S.Zero
    if p == 0 and (b == 0 or b.is_infinite):
        raise Open('0^0' if b == 0 else '∞^0', f)
    if b == 0:
        return S.Zero if p.is_positive else S.Infinity
    return _known(b**p, f)


def settled(part, way):
    """The limit of a part, with the quotients at infinity that are read off at a glance."""
    try:
        return tends(part, way)
    except Open as gap:
        if gap.form == 'sides' or not way.a.is_infinite:
            raise
        value = rational_limit(cancel(part), way) if part.is_rational_function(way.x) else None
        if value is None and gap.form == '∞/∞' and gap.where == part:
            value = _outgrown(part, way)
        if value is None:
            raise
        return value


def _outgrown(part, way):
    """0 when the denominator grows faster than the numerator, else None."""
    if way.a is not S.Infinity:
        return None
    rates = [growth(side, way.x) for side in fraction(part)]
    return S.Zero if None not in rates and compare_rates(*rates) < 0 else None


def rational_limit(f, way):
    """The limit of a quotient of polynomials without a common factor; None when it is infinite."""
    if not way.a.is_infinite:
        try:
            return tends(f, way)
        except Open:
            return None
    above, below = fraction(f)
    top, bottom = (part.as_poly(way.x) if part.has(way.x) else None for part in (above, below))
    if not f.has(way.x):
        return f
    if top is None:
        return S.Zero
    if bottom is None or top.degree() > bottom.degree():
        return None
    return S.Zero if top.degree() < bottom.degree() else top.LC() / bottom.LC()


def _function(f, way):
    inner = f.args[0]
    value = settled(inner, way)
    if isinstance(value, AccumBounds):
        raise Open('unknown', f)
    if value.is_infinite:
        return _known(f.func(value), f)
    if isinstance(f, JUMPS) or f.func(value).has(zoo, oo, nan, AccumBounds):
        return _same(_across(f, inner, value, way, side) for side in way.sides)
    return _known(f.func(value), f)


def _across(f, inner, value, way, side):
    """A function at a jump or a pole: which side its argument comes from decides."""
    if isinstance(f, (floor, ceiling, frac)) and not value.is_integer:
        return f.func(value)
    if isinstance(f, (sign, Heaviside)) and value != 0:
        return f.func(value)
    if isinstance(f, (floor, ceiling)):
        above = _one_sign(inner - value, way, side) > 0
        return value if above == isinstance(f, floor) else value + (1 if above else -1)
    if isinstance(f, frac):
        return S.Zero if _one_sign(inner - value, way, side) > 0 else S.One
    if isinstance(f, sign):
        return S(_one_sign(inner, way, side))
    if isinstance(f, Heaviside):
        return S.One if _one_sign(inner, way, side) > 0 else S.Zero
    if isinstance(f, acot):
        return f.func(value) if value != 0 else _one_sign(inner, way, side) * S.Pi / 2
    return _one_sign(f, way, side) * oo


def _known(value, f):
    if value.has(nan, zoo) or (value.has(oo) and not value.is_infinite and not isinstance(value, AccumBounds)):
        raise Open('unknown', f)
    return value
