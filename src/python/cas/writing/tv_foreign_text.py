"""The last guard of every answer: what SymPy says in its own words when it has no answer never reaches a student."""

import re

UNFIT = 'No he llegado a un resultado que se pueda dar por bueno.'

# Complex infinity, arithmetic with ∞, ranges, and what SymPy left undone.
_NO_VALUE = re.compile(
    r'\b(zoo|AccumBounds|exp_polar|polar_lift|periodic_argument|meijerg|hyper|RootSum|ConditionSet|ImageSet)\b'
    r'|\b(Sum|Product|Limit|Subs|Lambda|\w+Transform)\(|\boo[*^]|[*^]oo\b|\b0\^[(a-z]'
)
_NO_SENTENCE = re.compile(r'\b(And|Or|Not|Eq|Ne|Piecewise|Integral|Abs)\(|\b(nan|True|False)\b')
_NO_FORMULA = re.compile(
    r'\\tilde\{\\infty\}|\\text\{(NaN|True|False)\}|\\left\\langle|\\infty(\\right\))? \\(sqrt|operatorname)|G_\{\d+, ?\d+\}\^'
)
# Cases and signs belong in an answer only when the question has corners of its own.
_CORNERS = re.compile(r'\b(Piecewise|sign)\(')
_ASKS_FOR_CORNERS = re.compile(
    r'piecewise|sign|sgn|abs|\||max|min|floor|ceil|heaviside|\b[uh]\(|sqrt|√|\^\(\d+/\d+\)|integrate\(|limit\(', re.IGNORECASE
)


def fit_to_show(reply, question):
    """The reply without steps that hold foreign text, or a refusal when the answer or a warning does.

    `question` is all that the user typed, definitions included: his own words may come back.
    """
    if not reply.get('ok'):
        return reply
    text, warnings = str(reply.get('text', '')), ' '.join(reply.get('warnings', ()))
    foreign = [*_NO_VALUE.finditer(f'{text} {warnings}'), *_NO_SENTENCE.finditer(warnings)]
    if not _ASKS_FOR_CORNERS.search(question):
        foreign += _CORNERS.finditer(f'{text} {warnings}')
    if any(found.group() not in question for found in foreign):
        return {'ok': False, 'error': UNFIT}
    for holder in (reply, *reply.get('sections', ())):
        if any(map(_is_foreign, holder.get('steps', ()))):
            holder['steps'] = []
    return reply


def _is_foreign(step):
    words = f'{step["title"]} {step.get("why", "")}'
    return _NO_FORMULA.search(step['latex']) or _NO_VALUE.search(words) or _NO_SENTENCE.search(words)
