/**
 * Decides whether a key and its text value may be kept as a contact property, by finding the key's
 * validator in a table and running it on the value.
 */
const isText = () => true;
const isEmptyOrUrls = (value: string) => value === '' || value.split('\n').every((line) => URL.canParse(line));

/** Allowed contact properties, each with a validator for its value. */
const properties: Record<string, (value: string) => boolean> = {
  tavix_mobile_positive_feedback: isText,
  tavix_mobile_negative_feedback: isText,
  tavix_mobile_satisfaction_form___rating: (value) => /^[1-5]$/.test(value),
  tavix_mobile_satisfaction_form___feedback_text: isText,
  tavix_mobile_satisfaction_form___attachments: isEmptyOrUrls,
  tavix_mobile_satisfaction_form___last_date: (value) => !Number.isNaN(Date.parse(value)),
};

/**
 * `Object.hasOwn` keeps inherited names such as `constructor` from being taken for a validator.
 */
export const isContactProperty = (key: string, value: string) =>
  Object.hasOwn(properties, key) && properties[key](value);
