"""What solving an equation gives: the way there and the solutions, and how these are written."""

import re
from dataclasses import dataclass, field

import sympy as sp
from sympy import Expr, Float, Symbol

from tv_board import LINE, rows, width
from tv_core import decimal, factor_latex, result, spoken, step, to_latex as L, to_text
from tv_values import decimal_value

OR = r'\quad\text{o}\quad '
APPROXIMATELY = r'\approx'


@dataclass(frozen=True)
class Unknown:
    """The letter an equation is solved for, and the numbers among which its solutions are sought."""

    symbol: Symbol
    complex: bool = False
    n: Symbol = Symbol('n', integer=True)  # counts the solutions where there are infinitely many
    span: sp.Interval = sp.S.Reals  # a search by numbers need not look outside of it
    letter: Symbol | None = None  # the only other letter, when the roots will be checked for all its values afterwards

    @property
    def numbers(self):
        return r'\mathbb{C}' if self.complex else r'\mathbb{R}'


@dataclass
class Way:
    """The steps from an equation to its solutions. A root that holds `n` stands for one solution per integer."""

    steps: list = field(default_factory=list)
    roots: list = field(default_factory=list)
    always: str = ''  # LaTeX of where it holds, when it holds not only at single numbers
    warnings: list = field(default_factory=list)
    among: tuple = ()  # LaTeX and text of the numbers to which its families are confined: x > 0

    def add(self, title, latex, why=None):
        self.steps.append(step(title, latex, why))
        return self

    def follow(self, other):
        """Goes on with the steps and the findings of another way."""
        self.steps += other.steps
        self.roots, self.always = other.roots, other.always
        self.warnings += [warning for warning in other.warnings if warning not in self.warnings]
        return self


def equation(left, right=sp.S.Zero):
    return f'{L(left)} = {L(right)}'


def either(x, roots):
    """x = 1 o x = 2, in as many lines as a phone needs."""
    return rows(*_lines(x, roots))


def follows(condition, x, roots):
    """The lines that say what a condition gives: cos x = 1/2 ⇒ x = ±π/3 + 2πn."""
    if not roots:
        return [rf'{condition}\quad\text{{(imposible)}}']
    lines = _lines(x, roots)
    if lines == [condition]:
        return lines
    together = rf'{condition} \;\Rightarrow\; {lines[0]}'
    if len(lines) == 1 and width(together) <= LINE + 5:
        return [together]
    return [rf'{condition} \;\Rightarrow', *(r'\quad ' + line for line in lines)]


def statement(way, unknown):
    """The solutions as the answer shows them."""
    if way.always:
        return way.always
    if not way.roots:
        return rf'\text{{Sin solución en }}{unknown.numbers}'
    said = either(unknown.symbol, way.roots)
    if any(root.has(unknown.n) for root in way.roots):
        end = r'\end{aligned}'
        integers = rf',\quad {L(unknown.n)}\in\mathbb{{Z}}'
        said = said.removesuffix(end) + integers + end if said.endswith(end) else said + integers
    return stacked(said, rf'\text{{con }}{way.among[0]}') if way.among else said


def stacked(*formulas):
    """Formulas one under the other, each of which may already have several lines."""
    lines = []
    for formula in formulas:
        inside = re.fullmatch(r'\\begin\{aligned\}&(.*)\\end\{aligned\}', formula)
        lines += re.split(r'\\\\(?:\[4pt\])? &', inside.group(1)) if inside else [formula]
    return rows(*lines)


def solutions_text(way, unknown):
    if way.always:
        return plain(way.always).replace('≤', '<=').replace('≥', '>=').replace('≠', '!=')
    text = '{' + ', '.join(in_reading_order(root, to_text) for root in in_order(way.roots)) + '}'
    return f'{text} con {way.among[1]}' if way.among else text


def answer_of(way, unknown, typed):
    """The answer record of an equation whose solutions are found; its last step says what the answer says."""
    said = statement(way, unknown)
    steps = way.steps
    if not steps or steps[-1]['latex'] != said:
        steps = [*steps, step('Solución' if len(way.roots) < 2 else 'Soluciones', said)]
    return result(
        sp.FiniteSet(*way.roots),
        text=solutions_text(way, unknown),
        latex=said,
        numeric=_decimals(way),
        inputLatex=typed,
        steps=steps,
        warnings=list(dict.fromkeys(way.warnings)),
    )


def in_order(roots):
    """Rising where the roots are real numbers, as they came otherwise."""
    if all(isinstance(root, Expr) and root.is_number and root.is_extended_real for root in roots):
        return sorted(roots, key=lambda root: float(root.evalf(17)))
    return list(roots)


def united(*groups):
    """All the roots once, without the families that another one already holds: 2πn lies in πn."""
    found = _halved(list(dict.fromkeys(root for group in groups for root in group)))
    return [root for root in found if not any(_lies_in(root, other) for other in found if other != root)]


def listed(items, word='y'):
    """1, 2 y 3, or x e y: a list inside a sentence."""
    shown = [item if isinstance(item, str) else spoken(item) for item in items]
    if word == 'y' and shown[-1][0] in 'yiYI':
        word = 'e'
    return shown[0] if len(shown) == 1 else f'{", ".join(shown[:-1])} {word} {shown[-1]}'


def plain(latex):
    """Short LaTeX of conditions as text: x ≥ 1 o x < 0."""
    for written, sign in _SIGNS:
        latex = latex.replace(written, sign)
    latex = re.sub(r'\\frac\{(\w+)\}\{(\w+)\}', r'\1/\2', latex)
    return re.sub(r'\s+', ' ', latex).strip()


def _parts(root):
    """The start and the period of a family α + p·n; the period is 0 for a single root."""
    counter = next((symbol for symbol in root.free_symbols if symbol.is_integer), None)
    return (root, 0) if counter is None else (root.subs(counter, 0), sp.expand(root).coeff(counter, 1))


_SIGNS = (
    (r'\begin{aligned}', ''),
    (r'\end{aligned}', ''),
    (r'\\[4pt]', ' '),
    (r'\\', ' '),
    ('&', ''),
    (r'\quad', ' '),
    (r'\text{o}', ' o '),
    (r'\in', ' ∈ '),
    (r'\mathbb{R}', 'ℝ'),
    (r'\mathbb{C}', 'ℂ'),
    (r'\mathbb{Z}', 'ℤ'),
    (r'\le', ' ≤'),
    (r'\ge', ' ≥'),
    (r'\ne', ' ≠'),
    ('- ', '-'),
    (r'\pi', 'π'),
    (r'\infty', '∞'),
)


def _halved(roots):
    """π/6 + 2πn and 7π/6 + 2πn are together π/6 + πn."""
    for at, root in enumerate(roots):
        start, period = _parts(root)
        for other in roots[at + 1 :] if period != 0 else []:
            apart = sp.expand(2 * (_parts(other)[0] - start) / period)
            if _parts(other)[1] == period and apart.is_Integer and apart % 2:
                first = min(start, _parts(other)[0], key=lambda value: abs(value.evalf(6)) if value.is_number else 0)
                rest = [item for item in roots if item not in (root, other)]
                return _halved([*rest[:at], first + (root - start) / 2, *rest[at:]])
    return roots


def _lies_in(root, other):
    (start, period), (first, step_between) = _parts(root), _parts(other)
    if step_between == 0:
        return False
    return all((sp.expand(distance / step_between)).is_Integer for distance in (start - first, period))


def in_reading_order(root, write):
    """π/6 + 2πn: the start comes first."""
    start, period = _parts(root)
    if period == 0 or start == 0:
        return write(root)
    around = write(sp.expand(root - start))
    return f'{write(start)} - {around[1:].strip()}' if around.startswith('-') else f'{write(start)} + {around}'


def _decimals(way):
    """In the order in which the formula shows the roots."""
    roots = way.roots
    if not roots or any(root.free_symbols or root.has(Float) for root in roots):
        return False
    if all(root.is_Integer for root in roots):
        return False
    return ', '.join(decimal(decimal_value(root)) for root in roots)


def _lines(x, roots):
    lines = ['']
    parts = [f'{L(x)} {APPROXIMATELY if root.has(Float) else "="} {written}' for root, written in _written(roots)]
    for part in parts:
        joined = lines[-1] + (OR if lines[-1] else '') + part
        if lines[-1] and width(joined) > LINE:
            lines[-1] += r'\quad\text{o}'
            lines.append(part)
        else:
            lines[-1] = joined
    return lines


def _written(roots):
    """Each root with its LaTeX; the families α + pn and −α + pn as one with ±."""
    found, done = [], set()
    for root in roots:
        start, period = _parts(root)
        mirrored = next(
            (other for other in roots if other != root and period != 0 and _parts(other) == (-start, period)), None
        )
        if root in done:
            continue
        if mirrored is None:
            found.append((root, in_reading_order(root, L)))
        else:
            done.add(mirrored)
            first = min(root, mirrored, key=lambda item: L(_parts(item)[0]).startswith('-'))
            found.append((root, rf'\pm {factor_latex(_parts(first)[0])} + {L(first - _parts(first)[0])}'))
    return found
