export interface Orientation {
  /** Phones stay upright; tablets turn freely. */
  lockUpright(): Promise<void>;
  allowAllButUpsideDown(): Promise<void>;
  isLandscape(): Promise<boolean>;
  onChange(listener: (isLandscape: boolean) => void): () => void;
}
