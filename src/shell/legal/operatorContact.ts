/** A reserved example address: the operator's own must replace it before a release. */
export const OPERATOR_CONTACT = 'support@velmolab.example';
