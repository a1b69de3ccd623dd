/** A record of the app as this service sends it: null stands for missing fields. The app turns it into undefined. */
export type Sent<Type> = Type extends (infer Item)[]
  ? Sent<Item>[]
  : Type extends object
    ? { [Name in keyof Type]: Sent<Type[Name]> | (undefined extends Type[Name] ? null : never) }
    : Type;
