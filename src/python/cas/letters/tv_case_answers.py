"""How the cases of a discussion are told."""

from sympy import And, Eq, Or, Piecewise, S

from tv_board import LINE, width
from tv_core import result, spoken, step, to_text
from tv_core import to_latex as L
from tv_solutions import listed
from tv_values import has_value


def answer_by_cases(cases, assumed, asked, steps, subject, missing):
    """The record: every case in its formula, and the first as its text, with a warning that says when that holds.

    An equation that holds this answer asks for its `cases`, and for the warning that they make needless, `told`.

    `assumed` are the letters taken as positive; `asked` is the LaTeX of the question; `subject` names it in a sentence, and
    `missing` is the word for a case without a value: "diverge", "no existe".
    """

    def shown(value, write):
        return write(value) if value is not S.NaN else rf'\text{{{missing}}}' if write is L else missing

    first, *others = cases
    names = listed([spoken(letter) for letter in assumed]) if assumed else ''
    notes = [f'Se supone que {names} {"son positivas" if len(assumed) > 1 else "es positiva"}.'] if assumed else []
    text = {'no existe': 'undefined'}.get(missing, missing) if first.value is S.NaN else None
    if first.condition is S.true:
        fields = {'latex': shown(first.value, L), 'inputLatex': asked, 'steps': steps, 'warnings': notes}
        if assumed and has_value(first.value):
            fields |= {'told': '', 'cases': [case_record(first.value, first.condition, assumed)]}
        return result(first.value, text=text, **fields)
    lines = [rf'{shown(case.value, L)} & {_when(case.condition)}' for case in cases]
    if max(width(shown(case.value, L)) for case in cases) > LINE / 2:  # each condition goes under its formula
        lines = [line.replace(r' \\ & ', ' & ').replace(' & ', r' \\ \quad ') for line in lines]
    latex = r'\begin{cases}' + r' \\[4pt] '.join(lines) + r'\end{cases}'
    sentences = [f'{shown(first.value, spoken)} si {spoken(first.condition)}.']
    sentences += [
        f'Si {spoken(case.condition)}, {"" if case.value is S.NaN else "es "}{shown(case.value, spoken)}.'
        for case in others
    ]
    warning = f'{subject} {"es " if first.value is not S.NaN else ""}' + ' '.join(sentences)
    told = step(
        'Reunir los casos' if others else 'Condición',
        latex,
        'Con otros valores de las letras la función no está definida.' if not others else None,
    )
    return result(
        first.value,
        text=text,
        latex=latex,
        numeric=False,
        whole=_whole(cases),
        inputLatex=asked,
        steps=[*steps, told],
        warnings=[*notes, warning],
        told=warning,
        cases=[case_record(case.value, case.condition, assumed) for case in cases if has_value(case.value)],
    )


def case_record(value, condition, positive=()):
    """One case of an answer, for an equation that goes on with it: `when` has alternatives, each of relations that must all hold."""
    positive = [f'{letter} > 0' for letter in positive]
    alternatives = [[to_text(part) for part in And.make_args(one)] for one in Or.make_args(condition) if one is not S.true]
    return {
        'value': to_text(value),
        'said': ' y '.join([spoken(condition)] if condition is not S.true else positive),
        'when': [[*relations, *positive] for relations in alternatives or [[]]],
    }


def titled(condition):
    """The title of a step that holds in one case."""
    title = f'Si {spoken(condition)}'
    return title if len(title) <= 32 else 'Primer caso'


def _when(condition):
    """Long alternatives stand one under the other: a phone's line holds no more."""
    alternatives = [L(part) for part in sorted(Or.make_args(condition), key=str)]
    between = r'\text{ o }' if width(''.join(alternatives)) <= 10 else r' \\ & \text{o } '
    return r'\text{si } ' + between.join(alternatives)


def _whole(cases):
    """The text to go on computing with, when the first formula would be false over whole stretches; else None."""
    finite = [case for case in cases if has_value(case.value)]
    if all(case.condition.has(Eq) for case in finite[1:]):
        return None
    return to_text(Piecewise(*((case.value, case.condition) for case in finite)))
