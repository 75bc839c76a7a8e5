"""Keeps the letters of a question apart from those of its answer: the constant C, the A and B of partial fractions."""

import re

from tv_reading import UserError, current

# What an answer introduces, and what takes its place beside the same letter in the question.
OPERATIONS = {
    **dict.fromkeys(
        'dsolve integrate apart laplace_steps transform calc_lab/int_tech calc_lab/partial edo/solve'.split(),
        ('ABCD', 'KHMNPQ'),
    ),
    'edo/series': ('nr', 'kmsj'),
}


def with_letters_apart(request, work):
    """The reply of `work` to a request. In y' = C·y the constant is K."""
    operation = request['op']
    own, others = OPERATIONS.get(operation) or OPERATIONS.get(f'{operation}/{request.get("sub")}') or ('', '')
    texts = {key: value for key, value in request.items() if isinstance(value, str)}
    clashing = [name for name in own if any(re.search(_standing(name), text) for text in texts.values())]
    if not clashing:
        return work(request)
    for name in clashing:
        texts = {key: re.sub(_standing(name), rf'\1{name}_9\2', text) for key, text in texts.items()}
        for held in [held for held in current.definitions if re.fullmatch(_standing(name), held)]:
            current.definitions[re.sub(_standing(name), rf'\1{name}_9\2', held)] = current.definitions[held]
    free = [name for name in others if name not in current.names]
    try:
        reply = work({**request, **texts})
    except UserError as error:
        error.args = tuple(re.sub(r'(?<=[A-Z])_9(?!\d)', '', str(part)) for part in error.args)
        raise
    for name, other in zip(clashing, free):
        reply = _renamed(reply, name, other)
    return reply


def _standing(name):
    """Where a letter stands in a text, also with a number as its index: three times in dA/dt = 6 − A/100, A(0) = A1."""
    return rf'(?<!\w)((?:d(?:\^\d)?)?){name}(?:_?([1-8]))?(?!\w)'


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
    # C₀, C_s and V_C are the question's own, but the n of aₙ is the answer's.
    alone = r'(?<!_)(?<!_\{)' if name.isupper() else ''
    value = re.sub(rf'(?<![A-Za-z\\]){alone}{name}(?![A-Za-zá-ú(₉₀0]|_\{{?[09A-Za-z]){follows}', other, value)
    value = re.sub(rf'{name}_\{{9([1-8])\}}', rf'{name}_{{\1}}', value)
    return re.sub(rf'{name}(?:_9|_\{{9\}}|₉)', name, value)
