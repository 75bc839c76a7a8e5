"""Systems of equations: substitution or reduction for two unknowns, Gauss for more, and substitution when they are not linear."""

from dataclasses import dataclass, field
from itertools import product as every

import sympy as sp
from sympy import Poly, S

from tv_board import LINE, rows, width
from tv_core import UserError, decimal, result, simplest, spoken, step, to_latex as L, to_text, value_at
from tv_equations import solve_equation
from tv_patience import within
from tv_root_checks import satisfies
from tv_solutions import Unknown, equation, follows

MOST_CASES = 12
PATIENCE = 5  # seconds for the general method


@dataclass
class Answers:
    """The steps of a system, and its solutions: one dictionary for each."""

    steps: list = field(default_factory=list)
    found: list = field(default_factory=list)
    warnings: list = field(default_factory=list)

    def add(self, title, latex, why=None):
        self.steps.append(step(title, latex, why))
        return self


def solve_system(equations, unknowns, complex_domain=False):
    """`equations` are (left, right) pairs. Unknowns that stay free appear in the values of the others."""
    sides = [sp.expand(left - right) for left, right in equations]
    if all(_is_linear(side, unknowns) for side in sides):
        if len(equations) == len(unknowns) == 2:
            answers = _by_substitution(equations, sides, unknowns)
        else:
            answers = _by_elimination(sides, unknowns)
    else:
        answers = _not_linear(equations, sides, unknowns, complex_domain)
    wrong = [values for values in answers.found if not _fulfils(values, equations, unknowns)]
    if wrong:
        answers.found = [values for values in answers.found if values not in wrong]
        answers.warnings.append('Al comprobar en las ecuaciones, alguna solución no se cumple y se ha quitado.')
    return answers


def system_answer(answers, unknowns, typed, complex_domain=False):
    said = system_latex(answers, unknowns, complex_domain)
    if not answers.steps or answers.steps[-1]['latex'] != said:
        answers.add('Solución' if len(answers.found) < 2 else 'Soluciones', said)
    texts = [
        '{' + ', '.join(f'{unknown} = {to_text(values[unknown])}' for unknown in unknowns if unknown in values) + '}'
        for values in answers.found
    ]
    text = (
        '{}' if not texts else texts[0] if len(texts) == 1 else '{' + ', '.join(f'({one[1:-1]})' for one in texts) + '}'
    )
    return result(
        sp.Tuple(),
        text=text,
        latex=said,
        numeric=_decimals(answers, unknowns),
        inputLatex=typed,
        steps=answers.steps,
        warnings=answers.warnings,
    )


def system_latex(answers, unknowns, complex_domain=False):
    if not answers.found:
        return r'\text{Sin solución en }' + (r'\mathbb{C}' if complex_domain else r'\mathbb{R}')
    lines = []
    for at, values in enumerate(answers.found):
        parts = [_shown(unknown, values[unknown]) for unknown in unknowns if unknown in values]
        line = r',\quad '.join(parts)
        last = at == len(answers.found) - 1
        if width(line) > LINE + 4 and len(parts) > 1 and len(answers.found) == 1:
            lines += [part + (',' if part != parts[-1] else '') for part in parts]
        else:
            lines.append(line + ('' if last else r'\quad\text{o}'))
    return rows(*lines)


def _shown(unknown, value):
    return rf'{L(unknown)} \approx {L(value)}' if value.has(sp.Float) else equation(unknown, value)


def _decimals(answers, unknowns):
    if len(answers.found) != 1:
        return False
    values = [answers.found[0].get(unknown) for unknown in unknowns]
    if any(value is None or value.free_symbols or value.has(sp.Float) for value in values) or all(
        value.is_Integer for value in values
    ):
        return False
    return ', '.join(f'{unknown} = {decimal(value.evalf(15))}' for unknown, value in zip(unknowns, values))


def _is_linear(side, unknowns):
    return side.is_polynomial(*unknowns) and Poly(side, *unknowns).total_degree() <= 1


def _fulfils(values, equations, unknowns):
    free = [unknown for unknown in unknowns if unknown not in values]
    marker = Unknown(sp.Dummy('m', real=True), True)
    return all(
        satisfies(left.subs(values, simultaneous=True), right.subs(values, simultaneous=True), marker, S.One)
        for left, right in equations
    ) or bool(free and not values)


# --- two linear equations ------------------------------------------------------------------------------------------


def _by_substitution(equations, sides, unknowns):
    matrix = sp.Matrix([[side.coeff(unknown, 1) for unknown in unknowns] for side in sides])
    if any(entry.free_symbols for entry in matrix) or 0 in (matrix.row(0).norm(), matrix.row(1).norm()):
        return _by_elimination(sides, unknowns)
    choice = next(((i, j) for wanted in (1, -1) for i in (1, 0) for j in (0, 1) if matrix[i, j] == wanted), None)
    if choice is None:
        zero = next(((i, j) for i in (0, 1) for j in (0, 1) if matrix[i, j] != 0 and matrix[i, 1 - j] == 0), None)
        if zero is None:
            return _by_reduction(sides, matrix, unknowns)
        choice = zero
    i, j = choice
    answers = Answers()
    here, there = unknowns[j], unknowns[1 - j]
    isolated = sp.expand(here - sides[i] / matrix[i, j])
    why = (
        f'En la {"segunda" if i else "primera"} ecuación {here} está sola, y no salen fracciones.'
        if matrix[i, 1 - j] != 0
        else f'La {"segunda" if i else "primera"} ecuación solo tiene {here}.'
    )
    answers.add(f'Despejar {here}', equation(here, isolated), why)
    left, right = equations[1 - i]
    written = tuple(_put_in(side, here, isolated) for side in (left, right))
    answers.add(
        f'Sustituir en la {"primera" if i else "segunda"}',
        f'{written[0]} = {written[1]}',
        'Queda una ecuación con una sola incógnita.',
    )
    rest = sp.expand(sides[1 - i].subs(here, isolated))
    factor, constant = rest.coeff(there, 1), -rest.coeff(there, 0)
    if factor == 0:
        return _degenerate(answers, constant, here, isolated, there)
    value = constant / factor
    answers.add(
        f'Resolver en {there}',
        rf'{equation(factor * there, constant)} \;\Rightarrow\; {equation(there, value)}'
        if factor != 1
        else equation(there, value),
    )
    other = isolated.subs(there, value)
    answers.found = [{here: other, there: value}]
    answers.add(
        f'Hallar {here}',
        system_latex(answers, unknowns),
        f'Se lleva {there} = {spoken(value)} a {here} = {spoken(isolated)}.',
    )
    return answers


def _put_in(side, symbol, value):
    """LaTeX of a linear side with a sum in place of an unknown, before it is worked out: 2 (y + 1) + 3y."""
    coefficient = side.coeff(symbol, 1)
    if coefficient == 0 or not value.is_Add:
        return (
            L(sp.expand(side.subs(symbol, value)))
            if coefficient == 0 or value.is_Symbol
            else _joined(coefficient, value, side - coefficient * symbol)
        )
    return _joined(coefficient, value, sp.expand(side - coefficient * symbol))


def _joined(coefficient, value, rest):
    group = (
        rf'\left({L(value)}\right)'
        if value.is_Add or L(value).startswith('-') or (value.is_number and abs(coefficient) != 1)
        else L(value)
    )
    first = {1: group if coefficient != 1 or value.is_number else L(value), -1: f'- {group}'}.get(
        coefficient, f'{L(coefficient)} {group}'
    )
    if rest == 0:
        return first
    following = L(rest)
    return f'{first} {following}' if following.startswith('-') else f'{first} + {following}'


def _degenerate(answers, constant, here, isolated, free):
    if constant != 0:
        answers.add(
            'Contradicción',
            rf'0 \ne {L(constant)}',
            f'{free} desaparece y queda una igualdad falsa: el sistema es incompatible.',
        )
        return answers
    answers.add(
        'Igualdad siempre cierta', '0 = 0', f'Las dos ecuaciones dicen lo mismo: {free} puede valer cualquier número.'
    )
    answers.found = [{here: isolated}]
    answers.warnings.append(f'Hay infinitas soluciones, una para cada valor de {free}.')
    return answers


def _by_reduction(sides, matrix, unknowns):
    """Multiplies so that one unknown has opposite coefficients, and adds."""
    x, y = unknowns
    costs = []
    for j in (0, 1):
        shared = (
            sp.ilcm(matrix[0, j], matrix[1, j])
            if all(entry.is_Integer for entry in matrix.col(j))
            else matrix[0, j] * matrix[1, j]
        )
        costs.append((abs(shared), j, shared))
    _, j, shared = min(costs, key=lambda cost: (cost[0], -cost[1]))
    gone, kept = unknowns[j], unknowns[1 - j]
    times = [shared / matrix[0, j], -shared / matrix[1, j]]
    scaled = [sp.expand(side * factor) for side, factor in zip(sides, times)]
    answers = Answers()
    answers.add(
        f'Igualar los coeficientes de {gone}',
        _cases(scaled, unknowns),
        f'La primera se multiplica por {spoken(times[0])} y la segunda por {spoken(times[1])}: {gone} queda '
        'con signos contrarios.',
    )
    total = sp.expand(scaled[0] + scaled[1])
    factor, constant = total.coeff(kept, 1), -total.coeff(kept, 0)
    if factor == 0:
        isolated = sp.expand(gone - sides[0] / matrix[0, j])
        return _degenerate(answers, constant, gone, isolated, kept)
    value = constant / factor
    answers.add(
        'Sumar las ecuaciones',
        rf'{equation(factor * kept, constant)} \;\Rightarrow\; {equation(kept, value)}',
        f'Al sumar desaparece {gone}.',
    )
    rest = sides[0].subs(kept, value)
    other = -rest.coeff(gone, 0) / rest.coeff(gone, 1)
    answers.found = [{kept: value, gone: other}]
    answers.add(
        f'Hallar {gone}',
        system_latex(answers, unknowns),
        f'Se sustituye {kept} = {spoken(value)} en la primera ecuación.',
    )
    return answers


# --- Gauss ---------------------------------------------------------------------------------------------------------


def _cases(sides, unknowns):
    lines = []
    for side in sides:
        constant = side.subs({unknown: 0 for unknown in unknowns}, simultaneous=True)
        lines.append(equation(sp.expand(side - constant), -constant))
    return r'\begin{cases}' + r'\\ '.join(lines) + r'\end{cases}'


def _by_elimination(sides, unknowns):
    answers = Answers()
    rest = [side for side in sides if side != 0]
    done, pivots = [], []
    for unknown in unknowns:
        having = [side for side in rest if side.coeff(unknown, 1) != 0]
        if not having:
            continue
        pivot = min(
            having,
            key=lambda side: (
                side.coeff(unknown, 1).has(*side.free_symbols - set(unknowns))
                if side.free_symbols - set(unknowns)
                else False,
                abs(side.coeff(unknown, 1)) != 1 if side.coeff(unknown, 1).is_number else True,
                rest.index(side),
            ),
        )
        rest.remove(pivot)
        head = pivot.coeff(unknown, 1)
        changed, moves = [], []
        for side in rest:
            here = side.coeff(unknown, 1)
            if here == 0:
                changed.append(side)
                continue
            if head.is_Rational and here.is_Rational:
                shared = sp.ilcm(head.p, here.p) if head.q == here.q == 1 else head * here
                fresh = sp.expand(side * abs(shared / here) - pivot * (shared / head) * sp.sign(shared / here))
            else:
                fresh = sp.expand(side * head - pivot * here)
            changed.append(fresh)
            moves.append(fresh)
        rest = changed
        done.append(pivot)
        pivots.append(unknown)
        if moves:
            answers.add(
                f'Eliminar {unknown}',
                _cases([*done, *rest], unknowns),
                f'A las demás ecuaciones se les suma un múltiplo de la que empieza por {spoken(head * unknown)}.',
            )
        false = next((side for side in rest if side != 0 and not side.has(*unknowns)), None)
        if false is not None and false.is_number:
            answers.add(
                'Contradicción', rf'0 \ne {L(-false)}', 'Una ecuación pide algo falso: el sistema es incompatible.'
            )
            return answers
        rest = [side for side in rest if side != 0]
    values, lines = {}, []
    for unknown, side in reversed(list(zip(pivots, done))):
        side = sp.expand(side.subs(values, simultaneous=True))
        values[unknown] = simplest(-sp.expand(side - side.coeff(unknown, 1) * unknown) / side.coeff(unknown, 1))
        lines.append(equation(unknown, values[unknown]))
    answers.found = [values]
    free = [unknown for unknown in unknowns if unknown not in values]
    if free:
        names = ' y '.join(str(unknown) for unknown in free)
        answers.warnings.append(f'Hay infinitas soluciones, una para cada valor de {names}.')
    if len(lines) > 1:
        answers.add(
            'Sustituir hacia atrás', rows(*lines), 'De abajo arriba, a cada ecuación le queda una sola incógnita.'
        )
    return answers


# --- not linear ----------------------------------------------------------------------------------------------------


def _not_linear(equations, sides, unknowns, complex_domain):
    if len(unknowns) == 2 and len(sides) == 2:
        answers = _in_squares(sides, unknowns, complex_domain) or _isolate_and_solve(
            equations, sides, unknowns, complex_domain
        )
        if answers is not None:
            return answers
    return _by_computer(sides, unknowns, complex_domain)


def _in_squares(sides, unknowns, complex_domain):
    """x² + y² = 25 and x² − y² = 7 are linear in x² and y²."""
    squares = [unknown**2 for unknown in unknowns]
    stand_ins = [sp.Symbol(name, real=True) for name in ('u', 'v')]
    inner = [side.subs(dict(zip(squares, stand_ins))) for side in sides]
    if any(side.has(*unknowns) for side in inner) or not all(_is_linear(side, stand_ins) for side in inner):
        return None
    found = sp.linsolve(inner, *stand_ins)
    if len(found) != 1 or next(iter(found)).free_symbols:
        return None
    values = next(iter(found))
    answers = Answers()
    answers.add(
        'Resolver en los cuadrados',
        rows(*(equation(square, value) for square, value in zip(squares, values))),
        'El sistema es de primer grado en los cuadrados de las incógnitas.',
    )
    roots = [
        solve_equation(square, value, Unknown(unknown, complex_domain), brief=True).roots
        for square, value, unknown in zip(squares, values, unknowns)
    ]
    answers.found = [dict(zip(unknowns, pair)) for pair in every(*roots)]
    return answers.add(
        'Raíces cuadradas',
        system_latex(answers, unknowns, complex_domain),
        'Cada signo de una incógnita va con los dos de la otra.' if answers.found else 'Un cuadrado nunca es negativo.',
    )


def _isolate_and_solve(equations, sides, unknowns, complex_domain):
    choices = []
    for i, side in enumerate(sides):
        for unknown in unknowns:
            if not side.is_polynomial(unknown) or sp.degree(side, unknown) != 1:
                continue
            head = sp.expand(side).coeff(unknown, 1)
            choices.append(((bool(head.free_symbols), abs(head) != 1 if head.is_number else True, i), i, unknown, head))
    if not choices:
        return None
    _, i, here, head = min(choices, key=lambda choice: choice[0])
    there = next(unknown for unknown in unknowns if unknown != here)
    rest = sp.expand(sides[i] - head * here)
    isolated = sp.cancel(-rest / head) if head.has(there) else sp.expand(-rest / head)
    answers = Answers()
    answers.add(
        f'Despejar {here}',
        equation(here, isolated),
        f'En la {"segunda" if i else "primera"} ecuación {here} no está elevada a nada.',
    )
    left, right = (side.subs(here, isolated) for side in equations[1 - i])
    answers.add(
        f'Sustituir en la {"primera" if i else "segunda"}',
        equation(left, right),
        'Queda una ecuación con una sola incógnita.',
    )
    way = solve_equation(left, right, Unknown(there, complex_domain), brief=True)
    answers.steps += way.steps
    answers.warnings += way.warnings
    if any(root.has(Unknown(there).n) for root in way.roots):
        raise UserError(
            'El sistema tiene infinitas soluciones que se repiten: resuelve una ecuación y sustituye en la otra.'
        )
    answers.found = [
        {
            there: root,
            here: sp.radsimp(sp.expand(isolated.subs(there, root)))
            if not root.has(sp.Float)
            else isolated.subs(there, root).evalf(15),
        }
        for root in way.roots
        if value_at(head, {there: value_at(root, {})}) != 0 or not head.has(there)
    ]
    if way.always:
        answers.found = [{here: isolated}]
        answers.warnings.append(f'Hay infinitas soluciones, una para cada valor de {there}.')
    if head.has(there):
        _add_case_apart(answers, head, [sides[i], sides[1 - i]], here, there, complex_domain)
    return answers.add(
        f'Hallar {here}',
        system_latex(answers, unknowns, complex_domain),
        f'Cada valor de {there} se lleva a {here} = {spoken(isolated)}.' if answers.found else None,
    )


def _add_case_apart(answers, head, sides, here, there, complex_domain):
    """Isolating divided by `head`: where that is 0 there may be more solutions."""
    for root in solve_equation(head, S.Zero, Unknown(there, complex_domain), depth=1).roots:
        first, second = (sp.expand(side.subs(there, root)) for side in sides)
        if first != 0 or not second.has(here):
            continue
        found = solve_equation(second, S.Zero, Unknown(here, complex_domain), depth=1).roots
        if found:
            why = f'Para despejar {here} se dividió entre {spoken(head)}, que aquí es 0.'
            answers.add(f'Caso {there} = {spoken(root)}', rows(*follows(equation(second), here, found)), why)
            answers.found += [{there: root, here: value} for value in found]


def _by_computer(sides, unknowns, complex_domain):
    """No school method: a Gröbner basis, kept to sizes that end soon."""
    if not all(side.is_polynomial(*unknowns) for side in sides) or len(sides) < len(unknowns):
        raise UserError('No conozco un método para este sistema.')
    size = 1
    for side in sides:
        size *= Poly(side, *unknowns).total_degree()
    if size > MOST_CASES:
        raise UserError('El sistema es demasiado complicado para resolverlo exactamente.')
    found = within(PATIENCE, lambda: sp.solve(sides, unknowns, dict=True))
    if found is None:
        raise UserError('El sistema es demasiado complicado para resolverlo exactamente.')
    answers = Answers()
    answers.found = [
        values for values in found if complex_domain or all(value.is_real is not False for value in values.values())
    ]
    answers.add(
        'Sin método escolar',
        _cases(sides, unknowns),
        'Se reduce el sistema a ecuaciones con una sola incógnita por un método general (bases de Gröbner).',
    )
    return answers
