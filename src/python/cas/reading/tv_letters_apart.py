"""Keeps the letters of a question apart from those of its answer: the constant C, the A and B of partial fractions."""

import re

from tv_reading import current

OPERATIONS = 'dsolve integrate apart laplace_steps transform calc_lab/int_tech calc_lab/partial edo/solve'.split()
# What an answer introduces, and what takes its place beside the same letter in the question.
OWN, OTHERS = 'ABCD', 'KHMNPQ'


def with_letters_apart(request, work):
    """The reply of `work` to a request. In y' = C·y the constant is K."""
    texts = {key: value for key, value in request.items() if isinstance(value, str)}
    clashing = [name for name in OWN if any(re.search(_standing(name), text) for text in texts.values())]
    operation = request['op']
    if not clashing or not {operation, f'{operation}/{request.get("sub")}'} & set(OPERATIONS):
        return work(request)
    for name in clashing:
        texts = {key: re.sub(_standing(name), rf'\1{name}_9', text) for key, text in texts.items()}
        if name in current.definitions:
            current.definitions[f'{name}_9'] = current.definitions[name]
    free = [name for name in OTHERS if name not in current.names]
    reply = work({**request, **texts})
    for name, other in zip(clashing, free):
        reply = _renamed(reply, name, other)
    return reply


def _standing(name):
    """Where a letter stands in a text: three times in dA/dt = 6 − A/100, A(0) = 50."""
    return rf'(?<!\w)((?:d(?:\^\d)?)?){name}(?!\w)'


def _renamed(value, name, other, is_said=False):
    if isinstance(value, dict):
        return {
            key: part if key == 'consts' or key.endswith('Js') else _renamed(part, name, other, key in ('title', 'why', 'warnings'))
            for key, part in value.items()
        }
    if isinstance(value, (list, tuple)):
        return [_renamed(part, name, other, is_said) for part in value]
    if not isinstance(value, str):
        return value
    # «A la izquierda» begins with a word.
    follows = r'(?=$|[₀-₉.,;)/]| ?[=y+−·])' if is_said and name == 'A' else ''
    # C₀ and C_s are the question's own.
    value = re.sub(rf'(?<![A-Za-z\\]){name}(?![A-Za-zá-ú(₉₀0]|_\{{?[09A-Za-z]){follows}', other, value)
    return re.sub(rf'{name}(?:_9|_\{{9\}}|₉)', name, value)
