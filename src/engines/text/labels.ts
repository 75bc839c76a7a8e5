/**
 * The name before an equation, as in r: 2x − y = 3 and despejar x: 3x + 2 = 8. Its blank tells that the colon divides nothing, where
 * the equation has a letter and no colon of its own: x: 5 = 3 is a quotient.
 */
export const LABEL = /(?<=^\s*|\p{L}{4,} +)(\p{L}): +(?=[^:=]*=[^:=]*$)(?=.*\p{L})/u
