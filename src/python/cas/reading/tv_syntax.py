"""Reads typed mathematics into a tree, without executing anything.

`read(text, is_function)` gives nested tuples:

    ('num', '2.5')  ('name', 'x')  ('add', a, b, …)  ('neg', a)  ('mul', a, b)  ('div', a, b)  ('pow', a, b)
    ('factorial', a)  ('degrees', a)  ('call', 'sin', [args])  ('list', [items])  ('tuple', [items])
    ('prime', 'y', order, argument or None, variable or None)  ('rel', [signs], [sides])

A name before a parenthesis is a call only when `is_function(name, inside)` holds, `inside` being the text between
the parentheses; otherwise it is a factor: x(x+1).
What people type comes here in order: functions have their brackets and one name. `x y'` is a product, and so is `3x`.
"""

import re


class SyntaxProblem(Exception):
    """What is wrong with a typed text, as a Spanish sentence for the user."""


GREEK = frozenset(
    'alpha beta gamma delta epsilon zeta eta theta iota kappa lambda lamda mu nu xi omicron rho sigma tau upsilon '
    'phi chi psi omega Gamma Delta Theta Lambda Xi Pi Sigma Upsilon Phi Psi Omega'.split()
)

# Words of programming languages: as names of variables they would only hide a mistake.
FOREIGN = frozenset('if else for while in import from def class return exec eval print and or not is'.split())

RELATIONS = {'=': '=', '==': '=', '<': '<', '>': '>', '<=': '<=', '>=': '>=', '!=': '!='}
MAX_LENGTH = 20000
MAX_DEPTH = 60

_TOKEN = re.compile(
    r"""(?P<number>(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+(?![A-Za-z0-9_.]))?)
      | (?P<name>[A-Za-z][A-Za-z0-9]*(?:_[A-Za-z0-9]+)*)
      | (?P<sign><=|>=|==|!=(?!=)|[-+*/^!°∠'=<>(),\[\]{}])""",
    re.VERBOSE,
)
_CLOSING = {'(': ')', '[': ']', '{': '}'}


DECIMAL_POINT = 'Revisa las comas: escribe los decimales con punto (3.5) y separa los elementos con punto y coma.'


def comma_hint(text):
    """What to add to a refusal of a text that may hold a decimal comma."""
    return f' {DECIMAL_POINT}' if re.search(r'\d, ?\d', text) else ''


def read(text, is_function, leibniz=False):
    """The tree of a text. With `leibniz`, dy/dx and d^2y/dx^2 are derivatives and not quotients."""
    found = _tokens(text)
    reader = _Reader(_join_leibniz(found) if leibniz else found, is_function)
    tree = reader.relation()
    if reader.kind != 'end':
        reader.fail()
    return tree


def _tokens(text):
    if len(text) > MAX_LENGTH:
        raise SyntaxProblem('La expresión es demasiado larga.')
    found, at = [], 0
    while at < len(text):
        if text[at].isspace():
            at += 1
            continue
        match = _TOKEN.match(text, at)
        if not match:
            raise SyntaxProblem(_unknown_character(text, at))
        found.append((match.lastgroup, match.group()))
        at = match.end()
    return found


def is_name(text):
    match = _TOKEN.fullmatch(text)
    return bool(match) and match.lastgroup == 'name'


def names_in(text):
    """Every name in a text, which need not be one that can be read."""
    return {found.group() for found in _TOKEN.finditer(text) if found.lastgroup == 'name'}


def without_brackets(text):
    """{x + y = 3, x − y = 1} and [x, y] as plain lists."""
    text = text.strip()
    return text[1:-1] if re.fullmatch(r'\{[^{}]*\}|\[[^\[\]]*\]', text) else text


def split_top(text, separator=','):
    """The pieces of a text between separators that stand outside every bracket, trimmed; empty ones are left out."""
    pieces, depth, start = [], 0, 0
    for at, character in enumerate(text):
        if character in '([{':
            depth += 1
        elif character in ')]}':
            depth -= 1
        elif character == separator and depth == 0:
            pieces.append(text[start:at])
            start = at + 1
    pieces.append(text[start:])
    return [piece.strip() for piece in pieces if piece.strip()]


def _unknown_character(text, at):
    character = text[at]
    if character in '"“”`':
        return 'Un texto entre comillas no es una expresión matemática.'
    if character == '.':
        return 'El punto solo puede ir dentro de un número, como en 2.5.'
    if character == ':':
        return 'Los dos puntos solo sirven para definir, como en a := 3.'
    for characters, advice in FOREIGN_SIGNS.items():
        if character in characters:
            return f'«{character}» {advice}'
    return f'No entiendo el carácter «{character}».'


FOREIGN_SIGNS = {
    '∈∉⊂⊆⊃⊇∪∩∖∅℘ℕℤℚℝℂℙ': 'es un signo de conjuntos: úsalo en la app Conjuntos.',
    '∀∃∄¬∧∨⊻↔⊤⊥⇒⇔∴': 'es un signo de la lógica: úsalo en la app Lógica.',
    '≈≡≅∝': 'no se calcula: para una ecuación escribe =.',
    '∼': 'no se calcula: las distribuciones están en la app Estadística.',
    '≪≫': 'no se calcula: escribe < o >.',
    '…⋮⋱⋯': 'no dice qué falta: escribe todos los elementos.',
    '→←↦': 'no se calcula: para dar un valor escribe a := 3.',
}


_LEIBNIZ = re.compile(r'd(?!elta)([A-Za-z]\w*)/d(?!elta)([A-Za-z]\w*)$|d\^(\d)([A-Za-z]\w*)/d([A-Za-z]\w*)\^\3$')


def _join_leibniz(found):
    joined, at = [], 0
    while at < len(found):
        for length in (8, 3):
            match = _LEIBNIZ.match(''.join(word for _, word in found[at : at + length]))
            if match and len(found) >= at + length:
                first, by, order, function, variable = match.groups()
                joined.append(('leibniz', f'{first or function} {order or 1} {by or variable}'))
                at += length
                break
        else:
            joined.append(found[at])
            at += 1
    return joined


class _Reader:
    def __init__(self, found, is_function):
        self.tokens = found + [('end', '')]
        self.at = 0
        self.depth = 0
        self.is_function = is_function
        if len(self.tokens) == 1:
            raise SyntaxProblem('Escribe una expresión.')

    @property
    def kind(self):
        return self.tokens[self.at][0]

    @property
    def word(self):
        return self.tokens[self.at][1]

    def next_is(self, *signs):
        return self.kind == 'sign' and self.word in signs

    def take(self):
        word = self.word
        self.at += 1
        return word

    def expect(self, sign):
        if not self.next_is(sign):
            if self.kind == 'end':
                raise SyntaxProblem(f'Falta cerrar con «{sign}».')
            self.fail()
        self.at += 1

    def fail(self):
        before = ''.join(word for _, word in self.tokens[max(0, self.at - 4) : self.at]).lstrip('*/^+=')
        if self.kind == 'end':
            raise SyntaxProblem(f'La expresión termina antes de tiempo, después de «{before}».')
        where = f' después de «{before}»' if before else ' al principio'
        if self.word in ')]}':
            raise SyntaxProblem(f'Sobra «{self.word}» o falta algo{where}.')
        if self.word == ',' and before:
            may_be_decimal = self.tokens[self.at + 1][0] == 'number' and before.rstrip(')')[-1:].isdigit()
            hint = ' Si es la coma de un número, escribe los decimales con punto: 3.5.' if may_be_decimal else ''
            raise SyntaxProblem(f'Aquí va una sola fórmula, y después de «{before}» empieza otra.{hint}')
        raise SyntaxProblem(f'No esperaba «{self.word}»{where}.')

    def relation(self):
        self.depth += 1
        if self.depth > MAX_DEPTH:
            raise SyntaxProblem('La expresión tiene demasiados paréntesis, unos dentro de otros.')
        sides, signs = [self.sum()], []
        while self.kind == 'sign' and self.word in RELATIONS:
            signs.append(RELATIONS[self.take()])
            sides.append(self.sum())
        self.depth -= 1
        return ('rel', signs, sides) if signs else sides[0]

    def sum(self):
        terms = [self.term()]
        while self.next_is('+', '-'):
            terms.append(('neg', self.term()) if self.take() == '-' else self.term())
        return ('add', *terms) if len(terms) > 1 else terms[0]

    def term(self):
        if self.next_is('-', '+'):
            return ('neg', self.term()) if self.take() == '-' else self.term()
        left = self.power()
        while True:
            if self.next_is('*'):
                self.take()
                left = ('mul', left, self.signed_power())
            elif self.next_is('/'):
                self.take()
                left = ('div', left, self.signed_power())
            elif self.next_is('∠'):  # 5∠30° has the modulus 5
                self.take()
                left = ('mul', left, ('call', 'cis', [self.signed_power()]))
            elif self.kind in ('number', 'name', 'leibniz') or self.next_is('('):
                if self.kind == 'number' and self.tokens[self.at - 1][0] == 'number':
                    raise SyntaxProblem(f'Falta un signo entre «{self.tokens[self.at - 1][1]}» y «{self.word}».')
                left = ('mul', left, self.power())
            else:
                return left

    def signed_power(self):
        if self.next_is('-', '+'):
            return ('neg', self.signed_power()) if self.take() == '-' else self.signed_power()
        return self.power()

    def power(self):
        value = self.postfix()
        if self.next_is('^'):
            self.take()
            value = ('pow', value, self.signed_power())
        return value

    def postfix(self):
        item = self.atom()
        while self.next_is('!', '°'):
            item = ('factorial' if self.take() == '!' else 'degrees', item)
        return item

    def atom(self):
        if self.kind == 'number':
            return ('num', self.take())
        if self.kind == 'name':
            return self.named()
        if self.kind == 'leibniz':
            function, order, variable = self.take().split()
            return ('prime', function, int(order), None, variable)
        if self.next_is('('):
            items = self.items('(')
            return items[0] if len(items) == 1 else ('tuple', items)
        if self.next_is('[', '{'):
            return ('list', self.items(self.word))
        self.fail()

    def named(self):
        name = self.take()
        if name in FOREIGN:
            raise SyntaxProblem(f'«{name}» no significa nada en una expresión matemática.')
        if name.startswith('random'):
            raise SyntaxProblem('Los números al azar se piden en la app Calculadora.')
        primes = 0
        while self.next_is("'"):
            self.take()
            primes += 1
        if primes:
            arguments = self.items('(') if self.next_is('(') else [None]
            if len(arguments) != 1:
                self.fail()
            return ('prime', name, primes, arguments[0], None)
        is_call = self.next_is('(') and self.is_function(name, self.inside())
        return ('call', name, self.items('(')) if is_call else ('name', name)

    def inside(self):
        depth, words = 0, []
        for kind, word in self.tokens[self.at :]:
            depth += (word in '([{') - (word in ')]}') if kind == 'sign' else 0
            words.append(word)
            if depth == 0:
                break
        return ''.join(words[1:-1])

    def items(self, opening):
        self.expect(opening)
        closing = _CLOSING[opening]
        if self.next_is(closing):
            if opening == '(':
                raise SyntaxProblem('Hay un paréntesis vacío.')
            self.take()
            return []
        found = [self.relation()]
        while self.next_is(','):
            self.take()
            found.append(self.relation())
        self.expect(closing)
        return found
