"""Writes results: plain text that the same reader takes back, and LaTeX as a textbook prints it."""

import re
from functools import lru_cache

from sympy import Abs, Add, And, Float, Function, Ge, Gt, Integer, Le, Lt, Mul, Ne, Or, Pow, Rational, S, Symbol, pi, sympify
from sympy.core.function import AppliedUndef
from sympy.functions import acos, acot, acsc, asec, asin, atan, cos, cot, csc, exp, sec, sin, tan
from sympy.printing.latex import LatexPrinter
from sympy.printing.str import StrPrinter

FORWARD = (sin, cos, tan, cot, sec, csc)
BACKWARD = (asin, acos, atan, acot, asec, acsc)

NAMES = {
    'sin': r'\sin',
    'cos': r'\cos',
    'tan': r'\tan',
    'cot': r'\cot',
    'sec': r'\sec',
    'csc': r'\csc',
    'asin': r'\arcsin',
    'acos': r'\arccos',
    'atan': r'\arctan',
    'acot': r'\operatorname{arccot}',
    'asec': r'\operatorname{arcsec}',
    'acsc': r'\operatorname{arccsc}',
    'sinh': r'\sinh',
    'cosh': r'\cosh',
    'tanh': r'\tanh',
    'coth': r'\coth',
    'sech': r'\operatorname{sech}',
    'csch': r'\operatorname{csch}',
    'asinh': r'\operatorname{arsinh}',
    'acosh': r'\operatorname{arcosh}',
    'atanh': r'\operatorname{artanh}',
    'acoth': r'\operatorname{arcoth}',
    'asech': r'\operatorname{arsech}',
    'acsch': r'\operatorname{arcsch}',
    'log': r'\ln',
}


def text_of(expression, unit=None):
    return _TEXT.doprint(in_unit(expression, unit))


def forget_numbers():
    """A new request begins: `with_all_digits` knows the numbers written from now on."""
    _SHORTENED.clear()


def with_all_digits(text):
    """A text of this module with its decimals as they were computed: what goes on from it must not lose what is not shown."""
    return _DECIMAL.sub(lambda number: _SHORTENED.get(number.group(), number.group()), text)


def latex_of(expression, unit=None):
    return _LATEX.doprint(in_unit(expression, unit))


def sum_of(terms):
    """Joins the LaTeX of several terms with their signs."""
    text = terms[0]
    for term in terms[1:]:
        text += f' - {term[1:].strip()}' if term.startswith('-') else f' + {term}'
    return text


def with_greek_signs(sentence, letters):
    """A sentence with the signs of these letters: Despejar λ, ω_0 or ΔΦ."""
    names = '|'.join(name for name in sorted(letters) if not _letter_spoken(name).isascii())
    word = rf'(?<![\\\w])(?!(?:beta|gamma|zeta)\()(?:{names})(?![^\W_])'  # no functions
    return re.sub(word, lambda found: _letter_spoken(found.group()), sentence) if names else sentence


@lru_cache(maxsize=500)
def _letter_spoken(name):
    return spoken_of(Symbol(name))


def spoken_of(expression, unit=None):
    """A short formula inside a sentence: x², 2π, eˣ, sen x; 0 < a ≤ 1."""
    if isinstance(expression, Or):
        return ', o si '.join(spoken_of(part, unit) for part in sorted(expression.args, key=str))
    if isinstance(expression, And):
        below, above = _interval(expression)
        if below is not None:
            return f'{spoken_of(_other(below), unit)} {"≤" if isinstance(below, (Ge, Le)) else "<"} {spoken_of(above.canonical, unit)}'
        return ' y '.join(spoken_of(part, unit) for part in _in_reading_order(expression))
    text = (
        text_of(expression, unit)
        .replace('exp(x)', 'eˣ')
        .replace('exp(', 'e^(')
        .replace('log(', 'ln(')
        .replace('Heaviside(', 'u(')
        .replace('sqrt(', '√(')
        .replace('gamma(', 'Γ(')
        .replace('zeta(', 'ζ(')
        .replace('!=', '≠')
        .replace('<=', '≤')
        .replace('>=', '≥')
    )
    text = re.sub(r'(?:\b|(?<=\bDelta))(' + '|'.join(_GREEK) + r')(?=prime\b|\b|_|\d)', lambda word: _GREEK[word.group()], text)
    text = re.sub(r'\bDelta', 'Δ', text)
    text = re.sub(r'(?<=\w)prime(?=_|\b)', '′', text)
    text = re.sub(r'(?<=\b[A-Za-z])bar(?=_|\b)', '\u0304', text)
    text = re.sub(r'\b(sin|cos|tan|ln)\((\w(?:_\w)?)\)(?!\^)', r'\1 \2', text)
    text = re.sub(r'\b(a?)sin(h?)\b', r'\1sen\2', text)
    text = re.sub(r'\(Abs\(([^()]*)\)\)|Abs\(([^()]*)\)', lambda bars: f'|{bars.group(1) or bars.group(2)}|', text)
    text = re.sub(r'\boo\b|_?Infinity\b', '∞', text)
    text = re.sub(r'\bAbs\(', 'abs(', text)
    text = re.sub(r'√\((\w)\)', r'√\1', text)
    text = re.sub(r'\^(\d+)', lambda power: power.group(1).translate(_RAISED), text)
    return re.sub(r'(?<![\w.])([\d.]+)\*(?=[a-zπ(])', r'\1', text).replace('*', '·').replace('-', '−')


def in_unit(expression, unit):
    """Rewrites trigonometric functions so that they show angles in a unit worth `unit` radians."""
    if unit is None or not hasattr(expression, 'replace') or not expression.has(*FORWARD, *BACKWARD):
        return expression
    for kind in FORWARD:
        shown = Function(kind.__name__)
        expression = expression.replace(
            kind, lambda angle, shown=shown: shown(Add(*(term / unit for term in Add.make_args(angle))))
        )
    for kind in BACKWARD:
        shown = Function(kind.__name__)
        expression = expression.replace(kind, lambda value, shown=shown: unit * shown(value))
    return expression


SHOWN, COMPUTED = 12, 16
_SHORTENED = {}
_DECIMAL = re.compile(r'\d+\.\d+(?:e[-+]?\d+)?')


def decimal(value, digits=SHOWN):
    """A number with up to `digits` significant digits, without idle zeros: 0.5, 1.41421356237, 0.5 + 1.2i."""
    real, imaginary = sympify(value, strict=True).as_real_imag()
    if not imaginary:
        return _short(real, digits)
    part = _short(abs(imaginary), digits)
    part = 'i' if part == '1' else part + 'i'
    if not real:
        return ('-' if imaginary < 0 else '') + part
    return f'{_short(real, digits)} {"-" if imaginary < 0 else "+"} {part}'


def _short(value, digits):
    text = _rounded(value, digits)
    # 0.5 for 0.4999999999999998 has only lost an error of rounding.
    if digits == SHOWN and len(re.sub(r'^[-0.]+|\.|e.*', '', text)) >= SHOWN - 2:
        _SHORTENED[text.lstrip('-')] = _rounded(value, COMPUTED).lstrip('-')
    return text


def _rounded(value, digits):
    from mpmath import libmp

    text = libmp.to_str(Float(value, digits + 3)._mpf_, digits, min_fixed=-6, max_fixed=16)
    mantissa, _, exponent = text.partition('e')
    if '.' in mantissa:
        mantissa = mantissa.rstrip('0').rstrip('.')
    return f'{mantissa}e{exponent}' if exponent else mantissa


class _Text(StrPrinter):
    # E and I are letters: an energy, a current.
    def _print_Exp1(self, _):
        return 'e'

    def _print_ImaginaryUnit(self, _):
        return 'i'

    def _print_Pow(self, expr, rational=False):
        return super()._print_Pow(expr, rational).replace('**', '^')

    def _print_Float(self, expr):
        return decimal(expr)

    def _print_Relational(self, expr):
        return f'{self._print(expr.lhs)} {_SIGNS[expr.rel_op]} {self._print(expr.rhs)}'

    def _print_MatrixBase(self, expr):
        rows = ([self._print(item) for item in expr.row(i)] for i in range(expr.rows))
        return 'Matrix([' + ', '.join('[' + ', '.join(row) + ']' for row in rows) + '])'

    _print_DenseMatrix = _print_ImmutableDenseMatrix = _print_MutableDenseMatrix = _print_MatrixBase

    def _print_And(self, expr):
        return 'And(' + ', '.join(self._print(part) for part in sorted(expr.args, key=str)) + ')'

    def _print_Or(self, expr):
        return 'Or(' + ', '.join(self._print(part) for part in sorted(expr.args, key=str)) + ')'


_RAISED = str.maketrans('0123456789', '⁰¹²³⁴⁵⁶⁷⁸⁹')
_GREEK = dict(
    zip(
        (
            'alpha beta gamma delta epsilon zeta eta theta kappa lambda lamda mu nu xi pi rho sigma tau phi chi psi omega '
            'Gamma Theta Lambda Xi Sigma Phi Psi Omega'
        ).split(),
        'αβγδεζηθκλλμνξπρστφχψωΓΘΛΞΣΦΨΩ',
    )
)
_SIGNS = {'==': '=', '!=': '!=', '<': '<', '<=': '<=', '>': '>', '>=': '>='}


class _Latex(LatexPrinter):
    # Quantities: ΔT, pH, ΔE_p. The dx of a differential has no name of its own.
    def _print_Symbol(self, expr, style='plain'):
        name, below, index = expr.name.partition('_')
        if len(name) > 5 and name.startswith('Delta'):
            return rf'\Delta {self._print(Symbol(name[5:] + below + index))}'
        latex = super()._print_Symbol(expr, style).replace('{Infinity}', r'{\infty}')
        is_word = len(name) > 1 and name.isalpha() and not re.fullmatch('d[a-z]', name)
        return rf'\mathrm{{{name}}}{latex[len(name):]}' if is_word and latex.startswith(name) else latex

    def _print_Float(self, expr):
        mantissa, _, exponent = decimal(expr).partition('e')
        return rf'{mantissa} \cdot 10^{{{int(exponent)}}}' if exponent else mantissa

    # Of two terms the positive one goes first: x² - a², sin x - x cos x.
    def _print_Add(self, expr, order=None):
        terms = self._as_ordered_terms(expr, order=order)
        if len(terms) == 2 and terms[0].could_extract_minus_sign() and not terms[1].could_extract_minus_sign():
            opposite = -terms[0]
            if not opposite.is_Add and not expr.has(S.ImaginaryUnit):
                return f'{self._print(terms[1])} - {self._print(opposite)}'
        return super()._print_Add(expr, order=order)

    # A function of something short stands without parentheses: \sin 2x, \ln |x|.
    def _print_Function(self, expr, exp=None):
        name = expr.func.__name__
        if name not in NAMES or len(expr.args) != 1:
            return super()._print_Function(expr, exp)
        power = f'^{{{exp}}}' if exp is not None else ''
        argument = expr.args[0]
        if _stands_bare(argument):
            return f'{NAMES[name]}{power} {self._print(argument)}'
        return rf'{NAMES[name]}{power}\left({self._print(argument)}\right)'

    def _print_log(self, expr, exp=None):
        return self._print_Function(expr, exp)

    def _print_ExpBase(self, expr, exp=None):
        power = f'e^{{{self._print(expr.args[0])}}}'
        return self.parenthesize_super(power) + f'^{{{exp}}}' if exp is not None else power

    def _print_Abs(self, expr, exp=None):
        inside = self._print(expr.args[0])
        bars = rf'|{inside}|' if expr.args[0].is_Symbol else rf'\left|{inside}\right|'
        return f'{bars}^{{{exp}}}' if exp is not None else bars

    def _print_Piecewise(self, expr):
        rows = []
        for value, condition in expr.args:
            when = (
                r'\text{en otro caso}' if condition == True else rf'\text{{si }} {self._print(condition)}'
            )  # noqa: E712
            rows.append(f'{self._print(value)} & {when}')
        return r'\begin{cases}' + r' \\ '.join(rows) + r'\end{cases}'

    def _print_And(self, expr):
        below, above = _interval(expr)
        if below is not None:
            first, second = (r'\leq' if isinstance(side, (Ge, Le)) else '<' for side in (below, above))
            return f'{self._print(_other(below))} {first} {self._print(_letter(below))} {second} {self._print(_other(above))}'
        return r'\text{ y }'.join(f' {self._print(part)} ' for part in _in_reading_order(expr)).strip()

    def _print_Or(self, expr):
        return r'\text{ o }'.join(f' {self._print(part)} ' for part in sorted(expr.args, key=str)).strip()

    def _print_BooleanTrue(self, expr):
        return r'\text{verdadero}'

    def _print_BooleanFalse(self, expr):
        return r'\text{falso}'

    def _print_polygamma(self, expr, exp=None):
        order, argument = expr.args
        mark = f'^{{({order})}}' if order != 0 else ''
        text = rf'\psi{mark}\left({self._print(argument)}\right)'
        return rf'{text}^{{{exp}}}' if exp is not None else text

    def _print_sign(self, expr, exp=None):
        power = f'^{{{exp}}}' if exp is not None else ''
        return rf'\operatorname{{sgn}}{power}\left({self._print(expr.args[0])}\right)'

    def _print_Heaviside(self, expr, exp=None):
        power = f'^{{{exp}}}' if exp is not None else ''
        return rf'u{power}\left({self._print(expr.args[0])}\right)'

    def _print_Pow(self, expr):
        base, power = expr.args
        if base is S.Exp1:
            return f'e^{{{self._print(power)}}}'
        if base.is_Rational and base.q > 1 and power.could_extract_minus_sign() and not power.is_number:
            return self._print_Pow(Pow(1 / base, -power, evaluate=False))
        if power.is_Rational and power.q > 1:
            if power < 0:
                return rf'\frac{{1}}{{{self._print(Pow(base, -power, evaluate=False))}}}'
            if power.q == 2 and power.p > 1:
                return f'{self._grouped(base)}^{{{power.p}/2}}'
            inside = self._print(base) if power.p == 1 else self._print(Pow(base, power.p, evaluate=False))
            return rf'\sqrt{{{inside}}}' if power.q == 2 else rf'\sqrt[{power.q}]{{{inside}}}'
        if power.is_Rational and power < 0:
            inside = self._print(base) if power == -1 else self._print(Pow(base, -power, evaluate=False))
            return rf'\frac{{1}}{{{inside}}}'
        if base.is_Function and not isinstance(base, AppliedUndef) and power.is_Integer and base.func.__name__ in NAMES:
            return self._print_Function(base, exp=self._print(power))
        return f'{self._grouped(base)}^{{{self._print(power)}}}'

    def _grouped(self, base):
        text = self._print(base)
        simple = (
            base.is_Symbol
            or (base.is_Integer and base >= 0)
            or base in (pi, S.ImaginaryUnit, S.Infinity)
            or base.func.__name__ == 'Abs'
        )
        return text if simple else rf'\left({text}\right)'

    def _print_Mul(self, expr):
        if any(getattr(factor, 'is_Matrix', False) or not factor.is_commutative for factor in expr.args):
            return super()._print_Mul(expr)
        factors = list(Mul.make_args(expr))
        sign = ''
        if factors[0] == -1:
            sign, factors = '- ', factors[1:]
        if sum(factor.is_Number for factor in factors) > 1:
            return sign + self._written_out(factors)
        above, below = [], []
        for factor in factors:
            if factor.is_Rational:
                if factor < 0:
                    sign, factor = '- ', -factor
                if factor.p != 1:
                    above.append(Integer(factor.p))
                if factor.q != 1:
                    below.append(Integer(factor.q))
            elif factor.is_Float and factor < 0:
                sign, factor = '- ', -factor
                above.append(factor)
            elif factor.is_Pow and factor.exp.is_Rational and factor.exp < 0 and factor.base is not S.Exp1:
                below.append(factor.base if factor.exp == -1 else Pow(factor.base, -factor.exp, evaluate=False))
            else:
                above.append(factor)
        if not below:
            return sign + self._factors(above, follows=bool(sign))
        outside = []
        if len(above) > 1 or (len(above) == 1 and _is_tall(above[0])):
            outside = [factor for factor in above if _is_tall(factor)]
            above = [factor for factor in above if not _is_tall(factor)]
        fraction = rf'\frac{{{self._factors(above)}}}{{{self._factors(below)}}}'
        return sign + fraction + (' ' + self._factors(outside, follows=True) if outside else '')

    def _factors(self, factors, follows=False):
        """A product without fractions, in the order of a textbook: 3 π x (x + 1) e^x sin x."""
        if not factors:
            return '1'
        ordered = sorted(_joined(factors), key=_place)
        if len(ordered) == 1 and not (follows and ordered[0].is_Add):
            return self._print(ordered[0])
        text = ''
        was_word = False
        for factor in ordered:
            part = self._print(factor)
            # Beside a name of several letters every other letter and bracket has a sign: BN·C, PN·(k + 1), c·ΔT, but 2BN.
            is_word = part.startswith((r'\mathrm{', r'\Delta '))
            if (
                factor.is_Add
                or factor.is_Piecewise
                or factor.is_Relational
                or part.startswith('-')
                or _reads_on(factor)
            ):
                part = rf'\left({part}\right)'
            dot = text and (part[0].isdigit() or was_word or (is_word and not text[-1].isdigit()))
            text += (r' \cdot ' if dot else ' ' if text else '') + part
            was_word = is_word
        return text

    def _written_out(self, factors):
        parts = []
        for factor in factors:
            part = self._print(factor)
            parts.append(rf'\left({part}\right)' if factor.is_Add or (part.startswith('-') and parts) else part)
        return r' \cdot '.join(parts)


def _in_reading_order(condition):
    """a > 0 and a ≠ 1: the exceptions come last."""
    return sorted(condition.args, key=lambda part: (isinstance(part, Ne), str(part)))


def _interval(condition):
    """The lower and the upper relation of `a < x and x < b`, or two times None."""
    if len(condition.args) != 2 or not all(isinstance(part, (Lt, Le, Gt, Ge)) for part in condition.args):
        return None, None
    letters = [_letter(part) for part in condition.args]
    if letters[0] is None or letters[0] != letters[1]:
        return None, None
    lower = [part for part in condition.args if part.gts == letters[0]]
    upper = [part for part in condition.args if part.lts == letters[0]]
    return (lower[0], upper[0]) if len(lower) == len(upper) == 1 else (None, None)


def _letter(relation):
    return next((side for side in relation.args if side.is_Symbol), None) if _other(relation) is not None else None


def _other(relation):
    return next((side for side in relation.args if not side.is_Symbol), None)


def _stands_bare(argument):
    """Whether `\\sin` and the like can stand before it without parentheses."""
    if argument.is_Symbol or argument.func.__name__ == 'Abs':
        return True
    if argument.is_Number or argument is pi:
        return bool(argument >= 0)
    if argument.is_Pow and argument.exp == S.Half:
        return True
    coefficient, rest = argument.as_coeff_Mul()
    if coefficient <= 0:
        return False
    return all(part.is_Symbol or part is pi for part in Mul.make_args(rest))


def _is_tall(factor):
    """A function that holds a fraction stands beside a fraction, not in it."""
    base = factor.base if factor.is_Pow and factor.exp.is_Integer else factor
    if not base.is_Function and not base.is_Add:
        return False
    return base.is_Function and any(_has_fraction(argument) for argument in base.args)


def _has_fraction(expression):
    return any(
        (part.is_Rational and part.q != 1) or (part.is_Pow and part.exp.is_Rational and part.exp < 0)
        for part in Add.make_args(expression)
        for part in Mul.make_args(part)
    )


def _reads_on(factor):
    return factor.func.__name__ in ('Integral', 'Sum', 'Product', 'Limit', 'Derivative')


def _joined(factors):
    """√2·√x as √(2x) and |x|·|y| as |xy|, where there are letters."""
    together = {}
    if sum(factor.is_Pow and factor.exp.is_Rational and factor.exp.q > 1 for factor in factors) > 1:
        factors = [part for factor in factors for part in _whole_and_root(factor)]
    for factor in factors:
        index = factor.exp.q if factor.is_Pow and factor.exp.is_Rational and factor.exp.p == 1 else 1
        kind = index if index > 1 else 'bars' if isinstance(factor, Abs) and factor.args[0].is_Symbol else None
        together.setdefault(kind, []).append(factor)
    alone = together.pop(None, [])
    for kind, group in together.items():
        if len(group) == 1 or not any(part.free_symbols for part in group):
            alone += group
        elif kind == 'bars':
            alone.append(Abs(Mul(*(part.args[0] for part in group)), evaluate=False))
        else:
            alone.append(Pow(Mul(*(part.base for part in group)), Rational(1, kind), evaluate=False))
    return alone


def _whole_and_root(factor):
    """x^(5/2) as x²·√x, and |x|^(4/3) as x·∛x."""
    base, power = factor.as_base_exp()
    if power.is_Rational and power.q % 2 and base.is_Pow and base.exp.is_Integer:
        base, power = base.base, base.exp * power
    if not (power.is_Rational and power > 1 and power.q > 1):
        return [factor]
    whole, rest = divmod(power.p, power.q)
    if isinstance(base, Abs) and power.p % 2 == 0:
        base = base.args[0]
    return [Pow(base, whole), Pow(Pow(base, rest), Rational(1, power.q), evaluate=False)]


def _place(factor):
    base = factor.base if factor.is_Pow else factor
    name = base.func.__name__
    if factor.is_Number:
        kind = 0
    elif factor.is_number and not factor.has(Function):
        kind = 1 if factor.is_Pow and factor.exp.is_Integer or not factor.is_Pow else 2
    elif isinstance(factor, exp) or base is S.Exp1:
        kind = 6
    elif base.is_Symbol or isinstance(base, Abs) and base.args[0].free_symbols == base.args[0].atoms():
        kind = 3 if not factor.is_Pow or factor.exp.is_Integer else 4
    elif base.is_Add:
        kind = 7 if base.has(Function) else 5
    elif name in NAMES:
        kind = 9
    else:
        kind = 8
    return kind, _root_order(base), factor.sort_key()


def _root_order(base):
    """(x - 1)(x - 2)(x + 1): positive roots first, each side from the smallest on."""
    number = base.args[0] if base.is_Add and len(base.args) == 2 and base.args[0].is_Rational else None
    return (0, 0) if number is None else (2 if number > 0 else 1, abs(number))


_TEXT = _Text()
_LATEX = _Latex({'mat_str': 'pmatrix', 'mat_delim': '', 'ln_notation': True})
