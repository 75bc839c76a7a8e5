"""Worked steps as a teacher writes them on the board: one main line that goes on with `=`, side calculations beside it."""

import re

from sympy import Symbol, exp, log
from sympy.functions.elementary.hyperbolic import HyperbolicFunction
from sympy.functions.elementary.trigonometric import InverseTrigonometricFunction, TrigonometricFunction

from tv_core import step, to_latex

# How much fits into a phone's line, in the widths of a letter.
LINE = 27


class Board:
    """Collects the steps of a derivation. `left` is the LaTeX of what is being worked out; it is written once."""

    def __init__(self, left):
        self.left = left
        self.steps = []
        self.values = []

    def on(self, title, *values, why=''):
        """Carries the main line on with one or more equal values; what already stands there is not written again."""
        line = [self.left or ''.join(self.values[-1:])]
        line += [value for last, value in zip([*line, *values], values) if _squeezed(value) != _squeezed(last)]
        if len(line) > 1:
            self.values += line[1:]
            self.steps.append(step(title, equal(self.left, *line[1:]), why))
            self.left = ''

    def aside(self, title, *sides, why=''):
        """A calculation of its own: an equality, or a single formula."""
        self.steps.append(step(title, equal(*sides), why))


def equal(*sides, sign='='):
    """`a = b = c`, broken before the signs where a line would be too wide. An empty first side carries a line on."""
    line = f' {sign} '.join(sides).strip()
    if width(line) <= LINE or any(r'\begin' in side for side in sides):
        return line
    first, rows = sides[0], []
    if len(sides) == 1:
        rows = ['&' + row for row in _split(first, LINE)]
    else:
        if first and width(f'{first} {sign} {sides[1]}') <= LINE:
            rows.append(f'{first} &{sign} {sides[1]}')
            sides = sides[1:]
        elif first:
            rows += ['&' + row for row in _split(first, LINE)]
        for side in sides[1:]:
            head, *rest = _split(side, LINE - 2.5)
            rows += [f'&{sign} {head}', *(rf'&\quad {row}' for row in rest)]
    if len(rows) == 1:
        return line
    gap = r'\\[4pt] ' if any(re.search(r'\\frac|\\lim|\\sum|\\int|\\prod', row) for row in rows) else r'\\ '
    return r'\begin{aligned}' + gap.join(rows) + r'\end{aligned}'


def rows(*lines):
    """Formulas one under the other."""
    if len(lines) == 1:
        return lines[0]
    gap = r'\\[4pt] ' if any(r'\frac' in line for line in lines) else r'\\ '
    return r'\begin{aligned}' + gap.join('&' + line for line in lines) + r'\end{aligned}'


def _squeezed(latex):
    return latex.replace(' ', '').replace(r'\left', '').replace(r'\right', '')


def width(latex):
    """About how many letters wide a formula is set."""
    return _measure(_TOKEN.findall(latex), 0)[0]


_TOKEN = re.compile(r'\\[A-Za-z]+|\\.|[^\s]')
_RELATIONS = frozenset(r'+ - = < > \to \ne \neq \le \ge \leq \geq \approx \sim \pm \Rightarrow \in'.split())
_NARROW = frozenset(r'( ) [ ] | . , \, \; \: \! \left \right \ '.split() + ['\\ '])


def _measure(tokens, at, single=False):
    """The width of the tokens up to the closing brace (or of one argument), and where they end."""
    total = 0
    while at < len(tokens):
        token = tokens[at]
        at += 1
        if token == '}':
            return total, at
        if token == '{':
            size, at = _measure(tokens, at)
        elif token in (r'\frac', r'\tfrac', r'\dfrac', r'\binom'):
            above, at = _measure(tokens, at, True)
            below, at = _measure(tokens, at, True)
            size = max(above, below)
        elif token in ('^', '_'):
            size, at = _measure(tokens, at, True)
            size *= 0.7
        elif token == r'\lim':
            size = 3
            if tokens[at : at + 1] == ['_']:
                under, at = _measure(tokens, at + 1, True)
                size = max(size, 0.5 * under)
        elif token in _RELATIONS:
            size = 2.5
        elif token in _NARROW:
            size = 0.7
        elif token in (r'\text', r'\operatorname', r'\mathcal', r'\mathbb'):
            size = 0
        elif token == r'\quad':
            size = 2
        elif token.startswith('\\') and len(token) > 2 and token[1:] in _WORDS:
            size = len(token) - 1
        else:
            size = 1
        total += size
        if single:
            return total, at
    return total, at


_WORDS = frozenset('sin cos tan cot sec csc arcsin arccos arctan sinh cosh tanh ln log'.split())


def _split(formula, room):
    """The formula in rows that fit, broken before a + or - outside every bracket."""
    if width(formula) <= room:
        return [formula]
    depth, cuts = 0, [0]
    for match in _TOKEN.finditer(formula):
        token = match.group()
        if token in ('{', '(', '[', r'\left'):
            depth += 1
        elif token in ('}', ')', ']', r'\right'):
            depth -= 1
        elif token in '+-' and depth == 0 and _follows_a_term(formula[: match.start()].rstrip()):
            cuts.append(match.start())
        if token in (r'\left', r'\right'):
            depth += _delimiter(formula, match.end())
    pieces = [formula[a:b].strip() for a, b in zip(cuts, [*cuts[1:], len(formula)])]
    lines = [pieces[0]]
    for piece in pieces[1:]:
        if width(f'{lines[-1]} {piece}') <= room:
            lines[-1] += ' ' + piece
        else:
            lines.append(piece)
    return lines


def _delimiter(formula, at):
    """Takes back what the bracket after \\left or \\right is about to count."""
    following = formula[at : at + 1]
    return -1 if following in ('(', '[') and following else 1 if following in (')', ']') and following else 0


def _follows_a_term(before):
    return bool(before) and before[-1] not in '=+-([{^_' and not before.endswith((r'\cdot', r'\to', r'\lim'))


def plugged(f, x, a):
    """LaTeX of f with a number in the place of the variable, before any arithmetic."""
    plain = to_latex(a)
    bracketed = rf'\left({plain}\right)'
    is_sum, is_short = a.is_Add or a.could_extract_minus_sign(), a.is_Atom and not (a.is_Rational and a.q > 1)

    def put(node, needs=is_sum):
        if node == x:
            return _Written(bracketed if needs else plain, x)
        if not node.has(x):
            return node
        if node.is_Pow and node.base == x and node.exp != -1 and not _is_root(node.exp):
            return put(x, is_sum or not is_short) ** put(node.exp, False)
        if node.is_Pow:
            return put(node.base, False) ** put(node.exp, False)
        if node.is_Mul:
            beside = [part.p if part.is_Rational else 0 for part in node.args if part != x]
            needs = is_sum and any(p != 1 for p in beside) or plain.startswith(r'\frac') and any(abs(p) != 1 for p in beside)
            return node.func(*(put(part, needs) for part in node.args))
        if isinstance(node, _BARE) and node.args[0].is_Mul:
            inside = to_latex(put(node.args[0]))
            return node.func(_Written(rf'\left({inside}\right)', x))
        return node.func(*(put(part, is_sum and not isinstance(node, exp)) for part in node.args))

    return to_latex(put(f))


# They are written without brackets: ln 2x.
_BARE = (TrigonometricFunction, HyperbolicFunction, InverseTrigonometricFunction, log)


def _is_root(exponent):
    return exponent.is_Rational and exponent.p == 1 and exponent.q > 1


class _Written(Symbol):
    """A formula that takes the place of a letter, also in the order of the terms."""

    def __new__(cls, latex, place):
        made = Symbol.__new__(cls, latex, real=True)
        made.place = place
        return made

    def sort_key(self, order=None):
        return self.place.sort_key(order)

    def _latex(self, _printer):
        return self.name
