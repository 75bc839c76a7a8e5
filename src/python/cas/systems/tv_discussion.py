"""Linear systems with parameters, discussed by the theorem of Rouché–Frobenius."""

import sympy as sp
from sympy import S

from tv_cases import cases_latex, cases_of, cases_text, unstudied_warnings
from tv_core import result, step
from tv_determinants import minor_step
from tv_row_steps import RowReduction
from tv_solutions import stacked
from tv_system_answers import Answers, solution_lines, solution_text, system_answer

# With more letters than these the exceptions are a tree that nobody reads: they are only named.
MOST_LETTERS = 2
MOST_CASES_TOLD = 5


def discussion(augmented, unknowns, typed):
    """The answer record of the system (A | b): its general solution, its condition, and each exceptional case."""
    count = len(unknowns)
    deep = len(augmented.free_symbols) <= MOST_LETTERS or len(augmented[:, :count].free_symbols) < MOST_LETTERS
    cases = cases_of(augmented, _study, deep)
    general = cases[0]
    steps = [step('Matriz ampliada', RowReduction(augmented, count).latex(), 'Cada fila es una ecuación del sistema.')]
    if general.minor.free_symbols:
        steps.append(minor_step(general.minor, augmented[:, :count], augmented))
    steps += [_case_step(case, unknowns, case is general) for case in cases[:MOST_CASES_TOLD]]
    if general.is_unconditional:
        answers = Answers(steps, [] if general.outcome is S.EmptySet else [_values(general, unknowns)])
        return system_answer(answers, unknowns, typed)
    said = cases_latex(cases, lambda case: _lines(case, unknowns))
    return result(
        sp.Tuple(),
        text=cases_text(cases, lambda case: solution_text(_values(case, unknowns), unknowns)),
        latex=said,
        numeric=False,
        inputLatex=typed,
        steps=[*steps, step('Reunir los casos', said)],
        warnings=unstudied_warnings(cases),
    )


def _study(augmented):
    work = RowReduction(augmented).to_echelon()
    incompatible = augmented.cols - 1 in work.pivots
    return S.EmptySet if incompatible else work.to_reduced().matrix, work.minor


def _values(case, unknowns):
    if case.outcome is S.EmptySet:
        return {}
    values = {}
    for *row, constant in case.outcome.tolist():
        lead = next((at for at, entry in enumerate(row) if entry != 0), None)
        if lead is not None:
            rest = sum(_tidied(-entry) * unknown for entry, unknown in zip(row[lead + 1 :], unknowns[lead + 1 :]))
            values[unknowns[lead]] = _tidied(constant) + rest
    return values or {unknown: unknown for unknown in unknowns}


def _tidied(value):
    return sp.trigsimp(value) if value.has(sp.sin, sp.cos) else sp.factor(value)


def _lines(case, unknowns):
    values = {unknown: value for unknown, value in _values(case, unknowns).items() if unknown != value}
    if case.outcome is S.EmptySet:
        return [r'\text{sin solución}']
    free = [unknown for unknown in unknowns if unknown not in values]
    return solution_lines(values, unknowns, free)


def _case_step(case, unknowns, is_general):
    count = len(unknowns)
    work = RowReduction(case.matrix, count).to_echelon()
    whole = RowReduction(case.matrix).to_echelon().rank
    if work.rank < whole:
        ranks, why = f'= {work.rank} < {whole} =', 'Los rangos son distintos: sistema incompatible.'
    elif work.rank == count:
        ranks, why = f'= {whole} =', 'Los dos rangos son el número de incógnitas: compatible determinado.'
    else:
        ranks, why = (
            f'= {whole} =',
            f'Rangos iguales y menores que {count}, el número de incógnitas: compatible indeterminado.',
        )
    lines = [rf'\operatorname{{rg}}A {ranks} \operatorname{{rg}}A^*']
    if is_general:
        return step('Caso general', stacked(*lines, *_lines(case, unknowns)), f'Teorema de Rouché–Frobenius. {why}')
    title = f'Caso {case.spoken()}'
    if len(title) > 32:
        title, lines = 'Otro caso', [case.latex(), *lines]
    reduced = rf'A^* \sim {work.latex()}'
    return step(title, rf'\begin{{array}}{{l}}{reduced}\\[8pt] {stacked(*lines)}\end{{array}}', why)
